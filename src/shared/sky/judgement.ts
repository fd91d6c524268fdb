import { dayMs, hourMs } from '../../base/chinaTime'
import {
  listOf,
  map,
  moment,
  number,
  oneOf,
  optional,
  orElse,
  type RecordOf,
  record,
  secondsOf,
  yesNo,
} from '../../base/readers'
import {
  closes,
  type Danger,
  dangerKinds,
  dangersIn,
  type Ground,
  grounds,
  isUnknown,
  type PlaceHour,
  type Site,
} from './danger'
import { endOf } from './pauses'

/** So long from a day's midnight on its dangers are known: the last ones are over by then, or nobody knows when. */
export const judgedAhead = 4 * dayMs

/** A danger that lasts from one full hour to another. */
export interface Spell {
  danger: Danger
  from: Date
  until: Date
  /** The most millimetres that fall within an hour, while heavy rain is the danger. */
  rain?: number
}

/** A time during which somebody should not be at a place, its pauses included. */
export interface Stretch {
  /** The first full hour; its weather begins half an hour earlier. */
  from: Date
  /** Missing when nobody knows yet. */
  until?: Date
  /** In turn; at least one. */
  dangers: readonly Spell[]
  closes: readonly Ground[]
}

interface Hour {
  time: Date
  dangers: Danger[]
  precipitation?: number
}

/**
 * When somebody should not be at a place, on which ground, why, and until when. All that the app says of a place's hours
 * follows from this one list: windows and scores leave out the hours that are closed on their ground, and warnings are the
 * whole list in words.
 * @param hours all that are known, and some before those that matter: a danger may just be pausing
 */
export function judge(hours: readonly PlaceHour[], site: Site = {}): Stretch[] {
  const first = hours[0]?.time
  if (!first) return []
  const judged = hours.map(hour => ({ ...hour, dangers: dangersIn(hour, site) }))
  // Boats wait until everything is over, and those ashore only for what concerns them.
  const closing = (site.isIcebound ? (['shore'] as const) : grounds).flatMap(ground =>
    stretchesOf(
      judged.map(hour => ({ ...hour, dangers: hour.dangers.filter(each => closes(each, ground)) })),
    ).map(stretch => ({ ...stretch, closes: [ground] })),
  )
  return [...floodsIn(hours, first, site), ...together(closing)]
}

/** Apart from the dangers of the air: a flood is a river's own. */
function floodsIn(hours: readonly PlaceHour[], first: Date, { floodUntil }: Site): Stretch[] {
  if (floodUntil) return [floodFrom(first, floodUntil)]
  const risen = hours.map(({ time, isFlooded }): Hour => ({ time, dangers: isFlooded ? ['flood'] : [] }))
  return stretchesOf(risen).map(stretch => ({ ...stretch, closes: grounds }))
}

/** Nobody knows when it will be over. */
const floodFrom = (from: Date, readNext: Date): Stretch => {
  const until = new Date(readNext.getTime() + hourMs)
  const danger = until > from ? 'flood' : 'unknownAir'
  return { from, closes: grounds, dangers: [{ danger, from, until }] }
}

/** What is the same on several grounds is told once. */
function together(stretches: readonly Stretch[]): Stretch[] {
  const alike = new Map<string, Stretch>()
  for (const stretch of stretches) {
    const { from, until, dangers, closes } = stretch
    const key = JSON.stringify([from, until, dangers])
    alike.set(key, { ...stretch, closes: [...(alike.get(key)?.closes ?? []), ...closes] })
  }
  return [...alike.values()]
}

/** For hours of a server that judges none. What it never tells takes none of its hours. */
export const judgeAnswer = (hours: readonly PlaceHour[]) =>
  judge(hours, { isWithoutWaves: hours.every(({ waves }) => waves === undefined) }).filter(isDangerous)

function stretchesOf(hours: Hour[]): Omit<Stretch, 'closes'>[] {
  const start = hours.findIndex(isUnsafe)
  const first = hours[start]
  if (!first) return []
  // What nobody knows is no danger that could be pausing, and never the end of one.
  const end = isUnknownHour(first)
    ? hours.findIndex((hour, i) => i > start && !isUnknownHour(hour))
    : endOf(hours, start, isUnsafe)
  const [within, after] = end === -1 ? [hours.slice(start), []] : [hours.slice(start, end), hours.slice(end)]
  return [{ from: first.time, until: after[0]?.time, dangers: spellsIn(within) }, ...stretchesOf(after)]
}

const isUnsafe = ({ dangers }: Hour) => dangers.length > 0
const isUnknownHour = (hour: Hour) => isUnsafe(hour) && hour.dangers.every(isUnknown)

function spellsIn(hours: Hour[]): Spell[] {
  const spells: Spell[] = []
  for (const { time, dangers, precipitation = 0 } of hours) {
    for (const danger of dangers) {
      const until = new Date(time.getTime() + hourMs)
      const rain = danger === 'heavyRain' ? Math.round(precipitation) : undefined
      const before = spells.findLast(spell => spell.danger === danger)
      if (before?.until.getTime() === time.getTime()) {
        before.until = until
        if (rain) before.rain = Math.max(before.rain ?? 0, rain)
      } else spells.push({ danger, from: time, until, ...(rain && { rain }) })
    }
  }
  return spells
}

/** Those that touch the time of somebody who comes at the one moment and leaves at the other. */
export const stretchesBetween = (stretches: readonly Stretch[], start: Date, end: Date) =>
  stretches.filter(
    ({ from, until }) =>
      end.getTime() > from.getTime() - hourMs / 2 && (until === undefined || start < until),
  )

/** Of the day that begins then, each once and the worst first. */
export function dangersWithin(stretches: readonly Stretch[], midnight: number): Danger[] {
  const found = stretches.flatMap(({ dangers }) =>
    dangers.flatMap(({ danger, from, until }) =>
      from.getTime() < midnight + dayMs && until.getTime() > midnight ? danger : [],
    ),
  )
  return dangerKinds.filter(danger => found.includes(danger))
}

/** Whether a ground may be recommended to somebody who comes and leaves at these moments. */
export const isOpen = (stretches: readonly Stretch[], ground: Ground, start: Date, end: Date) =>
  !stretchesBetween(stretches, start, end).some(({ closes }) => closes.includes(ground))

/** As they are for whoever stands on that ground: what closes it keeps him from all that he came for. */
export const seenFrom = (ground: Ground = 'shore', stretches: readonly Stretch[] = []): Stretch[] =>
  stretches.map(stretch => (stretch.closes.includes(ground) ? { ...stretch, closes: grounds } : stretch))

/** No fish is worth an hour in which nobody should be there. */
const mostInDanger = 20

export const scoreIn = (isSafe: boolean, score: number) => (isSafe ? score : Math.min(score, mostInDanger))

/** Whether more is known than that nobody knows anything. */
export const isDangerous = ({ dangers }: Stretch) => dangers.some(({ danger }) => !isUnknown(danger))

/** As the server's answers tell the list, and what the phone keeps. */
export const writeDangers = (stretches: readonly Stretch[]) =>
  stretches.map(({ from, until, closes, dangers }) => ({
    from: secondsOf(from),
    until: until && secondsOf(until),
    closes,
    dangers: dangers.map(spell => ({ ...spell, from: secondsOf(spell.from), until: secondsOf(spell.until) })),
  }))

const readStretch = map(
  record({
    from: moment,
    until: optional(moment),
    closes: orElse(listOf(oneOf(...grounds)), [...grounds]),
    dangers: listOf(
      record({ danger: oneOf(...dangerKinds), from: moment, until: moment, rain: optional(number) }),
    ),
  }),
  (stretch): Stretch => ({
    ...stretch,
    // A newer server may know a danger that this app has no words for.
    dangers: stretch.dangers.length > 0 ? stretch.dangers : [unknownSince(stretch)],
  }),
)

const unknownSince = ({ from, closes }: Pick<Stretch, 'from' | 'closes'>): Spell => ({
  danger: closes.includes('shore') ? 'unknownAir' : 'unknownWaves',
  from,
  until: new Date(from.getTime() + hourMs),
})

/** For the answers that tell of a place's hours. */
export const judged = {
  /** Missing where the server hasn't judged them. */
  dangers: optional(map(listOf(readStretch), (list): readonly Stretch[] => list)),
  /** Else the list is about a lake or a river, and no sign that the sea is calm. */
  knowsWaves: optional(yesNo),
  /** On which the place's own hours are spent; the shore when it is missing. */
  ground: optional(oneOf(...grounds)),
}
export interface Judged extends RecordOf<typeof judged> {
  /** What the phone makes of the answer's hours where the server hasn't judged them. */
  reckoned?: readonly Stretch[]
}
