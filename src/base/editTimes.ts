import { anyRecord, map, wholeNumber } from './readers'

/**
 * When each field of a record was changed last, in milliseconds of the server's time. A part of a field, such as a
 * colour of a look or an entry of a list, is named like "style.color". What was never changed is missing.
 *
 * Phone and server merge by this: of one field the later change holds, whatever else its sender knew. So what comes
 * late, twice or out of turn undoes nothing that was decided since: see `mergeRecords`.
 */
export type EditTimes = Readonly<Record<string, number>>

export const readEditTimes = map(
  anyRecord,
  (times): EditTimes =>
    Object.fromEntries(
      Object.entries(times).flatMap(([field, time]) => {
        const read = wholeNumber(time)
        return read === undefined ? [] : [[field, read]]
      }),
    ),
)

/** Those changes of `there` that are later than what is known `here`. */
export const laterEdits = (here: EditTimes, there: EditTimes): EditTimes =>
  Object.fromEntries(Object.entries(there).filter(([field, time]) => time > (here[field] ?? 0)))

/** Phones date a change just later than the one that they know, which may be several for each letter that is typed. */
const justLater = 60_000

/**
 * A clock that is ahead must not win for ever: a change that claims to come from the future happened now. Only where the
 * `known` one comes from there, too, as this clock was wrong for a while, is a change just later than that one.
 */
export const notAfter = (now: number, times: EditTimes, known: EditTimes = {}): EditTimes =>
  Object.fromEntries(
    Object.entries(times).map(([field, time]) => [
      field,
      Math.min(time, Math.max(now, (known[field] ?? 0) + justLater)),
    ]),
  )
