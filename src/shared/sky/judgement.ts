import { dayMs, hourMs } from '../../base/chinaTime'
import {
  flat,
  listOf,
  map,
  moment,
  oneOf,
  optional,
  orElse,
  type RecordOf,
  record,
  secondsOf,
  yesNo,
} from '../../base/readers'
import {
  concernsEverybody,
  type Danger,
  dangerKinds,
  dangersIn,
  type Ground,
  isUnknown,
  type PlaceHour,
} from './danger'
import { endOf } from './pauses'

/** So long from a day's midnight on its dangers are known: the last ones are over by then, or nobody knows when. */
export const judgedAhead = 4 * dayMs

/** A danger that lasts from one full hour to another. */
export interface Spell {
  danger: Danger
  from: Date
  until: Date
}

/** A time during which somebody should not be at a place, its pauses included. */
export interface Stretch {
  /** The first full hour; its weather begins half an hour earlier. */
  from: Date
  /** Missing when nobody knows yet. */
  until?: Date
  /** In turn; at least one. */
  dangers: readonly Spell[]
  /** Whether it keeps everybody from the place itself, or only those who go on from there by boat, onto reefs and flats. */
  isForEverybody: boolean
}

interface Hour {
  time: Date
  dangers: Danger[]
}

/**
 * When somebody should not be at a place, who, why, and until when. All that the app says of a place's hours follows from
 * this one list: windows and scores leave out the hours that a stretch for everybody touches, and warnings are the whole
 * list in words.
 * @param hours all that are known, and some before those that matter: a danger may just be pausing
 */
export function judge(hours: readonly PlaceHour[], ground: Ground = {}): Stretch[] {
  const first = hours[0]?.time
  if (!first) return []
  const judged = hours.map(hour => ({ time: hour.time, dangers: dangersIn(hour, ground) }))
  const ofEverybody = judged.map(({ time, dangers }) => ({
    time,
    dangers: dangers.filter(concernsEverybody),
  }))
  // Boats wait until everything is over, and hear of what concerns them alone.
  const ofExposed = (ground.isIcebound ? [] : stretchesOf(judged)).flatMap(stretch => {
    const dangers = stretch.dangers.filter(({ danger }) => !concernsEverybody(danger))
    return dangers.length > 0 ? { ...stretch, dangers } : []
  })
  return [
    ...(ground.floodUntil ? [floodFrom(first, ground.floodUntil)] : []),
    ...stretchesOf(ofEverybody).map(stretch => ({ ...stretch, isForEverybody: true })),
    ...ofExposed.map(stretch => ({ ...stretch, isForEverybody: ground.isExposed === true })),
  ]
}

/** Nobody knows when it will be over. */
const floodFrom = (from: Date, readNext: Date): Stretch => {
  const until = new Date(readNext.getTime() + hourMs)
  const danger = until > from ? 'flood' : 'unknownAir'
  return { from, isForEverybody: true, dangers: [{ danger, from, until }] }
}

/** For hours of a server that judges none. What it never tells takes none of its hours. */
export const judgeAnswer = (hours: readonly PlaceHour[]) =>
  judge(hours, { isWithoutWaves: hours.every(({ waves }) => waves === undefined) }).filter(isDangerous)

function stretchesOf(hours: Hour[]): Omit<Stretch, 'isForEverybody'>[] {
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
  for (const { time, dangers } of hours) {
    for (const danger of dangers) {
      const until = new Date(time.getTime() + hourMs)
      const before = spells.findLast(spell => spell.danger === danger)
      if (before?.until.getTime() === time.getTime()) before.until = until
      else spells.push({ danger, from: time, until })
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

/** Whether the place itself may be recommended to somebody who comes and leaves at these moments. */
export const isOpen = (stretches: readonly Stretch[], start: Date, end: Date) =>
  !stretchesBetween(stretches, start, end).some(({ isForEverybody }) => isForEverybody)

/** No fish is worth an hour in which nobody should be there. */
const mostInDanger = 20

export const scoreIn = (isSafe: boolean, score: number) => (isSafe ? score : Math.min(score, mostInDanger))

/** Whether more is known than that nobody knows anything. */
export const isDangerous = ({ dangers }: Stretch) => dangers.some(({ danger }) => !isUnknown(danger))

const writeStretches = (stretches: readonly Stretch[]) =>
  stretches.map(({ from, until, dangers }) => ({
    from: secondsOf(from),
    until: until && secondsOf(until),
    dangers: dangers.map(spell => ({ ...spell, from: secondsOf(spell.from), until: secondsOf(spell.until) })),
  }))

/** As the server's answers tell the list: apart is what closes no hour of the place itself. */
export const writeDangers = (stretches: readonly Stretch[], { isExposed = false }: Ground) => ({
  dangers: writeStretches(stretches.filter(({ isForEverybody }) => isForEverybody)),
  cautions: writeStretches(stretches.filter(({ isForEverybody }) => !isForEverybody)),
  isExposed,
})

const readStretches = (isForEverybody: boolean) =>
  listOf(
    map(
      record({
        from: moment,
        until: optional(moment),
        dangers: listOf(record({ danger: oneOf(...dangerKinds), from: moment, until: moment })),
      }),
      (stretch): Stretch => ({
        ...stretch,
        isForEverybody,
        // A newer server may know a danger that this app has no words for.
        dangers: stretch.dangers.length > 0 ? stretch.dangers : [unknownSince(stretch.from, isForEverybody)],
      }),
    ),
  )

const unknownSince = (from: Date, isForEverybody: boolean): Spell => ({
  danger: isForEverybody ? 'unknownAir' : 'unknownWaves',
  from,
  until: new Date(from.getTime() + hourMs),
})

/** For the answers that tell of a place's hours. */
export const judged = {
  /** Missing where the server hasn't judged them. */
  dangers: flat(
    optional(
      map(
        record({ dangers: readStretches(true), cautions: orElse(readStretches(false), []) }),
        ({ dangers, cautions }): readonly Stretch[] => [...dangers, ...cautions],
      ),
    ),
  ),
  /** What concerns boats and reefs concerns everybody there. */
  isExposed: optional(yesNo),
}
export type Judged = RecordOf<typeof judged>
