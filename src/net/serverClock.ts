/** Phones within so many milliseconds of the server are right. */
const tolerance = 5000

/** How far the phone's clock is behind; missing until an answer has told. */
let behind: number | undefined

/** Takes the time from an answer's "Date", which came so many milliseconds after the question. */
export function learnServerTime(date: string | null, roundTrip: number) {
  const told = Date.parse(date ?? '')
  if (Number.isNaN(told)) return
  const ahead = Date.now() - told
  const right = ahead > -tolerance && ahead < roundTrip + tolerance
  behind = right ? 0 : roundTrip / 2 - ahead
}

export const knowsServerTime = () => behind !== undefined

/** The present moment by the server's clock, as far as it is known: a phone's own may be years off. */
export const serverNow = () => Date.now() + (behind ?? 0)
