import { hourMs } from '../../base/chinaTime'
import { listOf, moment, oneOf, optional, record } from '../../base/readers'
import { type Danger, dangersIn, dangerTexts, type Ground, type PlaceHour } from './danger'
import { endOf } from './pauses'

/** A danger that lasts from one full hour to another. */
export interface Spell {
  danger: Danger
  from: Date
  until: Date
}

/** A time during which nobody should be at a place, its pauses included. */
export interface Stretch {
  /** The first full hour; its weather begins half an hour earlier. */
  from: Date
  /** Missing when nobody knows yet. */
  until?: Date
  /** In turn. There are none while too little is known of the weather. */
  dangers: readonly Spell[]
}

interface Hour {
  time: Date
  /** Missing when it isn't known whether there are any. */
  dangers?: Danger[]
}

/**
 * When nobody should be at a place, why, and until when. All that the app says of a place's hours follows from this:
 * windows and scores leave out the hours that such a stretch touches, and warnings are the same list in words.
 * @param hours all that are known, and some before those that matter: a danger may just be pausing
 */
export const judge = (hours: readonly PlaceHour[], ground: Ground = {}): Stretch[] =>
  stretchesOf(hours.map(hour => ({ time: hour.time, dangers: dangersIn(hour, ground) })))

/** When nobody should go from there onto a reef or out in a boat. It closes no hour of the place itself. */
export const cautionsIn = (hours: readonly PlaceHour[]): Stretch[] =>
  judge(hours, { isReef: true }).flatMap(stretch => {
    const dangers = stretch.dangers.filter(({ danger }) => danger === 'surf' || danger === 'swell')
    return dangers.length > 0 ? { ...stretch, dangers } : []
  })

function stretchesOf(hours: Hour[]): Stretch[] {
  const start = hours.findIndex(isUnsafe)
  const first = hours[start]
  if (!first) return []
  const end = first.dangers
    ? endOf(hours, start, isUnsafe)
    : hours.findIndex(({ dangers }, i) => i > start && dangers !== undefined)
  const [within, after] = end === -1 ? [hours.slice(start), []] : [hours.slice(start, end), hours.slice(end)]
  return [{ from: first.time, until: after[0]?.time, dangers: spellsIn(within) }, ...stretchesOf(after)]
}

const isUnsafe = ({ dangers }: Hour) => dangers?.length !== 0

function spellsIn(hours: Hour[]): Spell[] {
  const spells: Spell[] = []
  for (const { time, dangers = [] } of hours) {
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

const seconds = (time: Date) => time.getTime() / 1000

/** As the server's answers tell it. */
export const writeStretches = (stretches: readonly Stretch[]) =>
  stretches.map(({ from, until, dangers }) => ({
    from: seconds(from),
    until: until && seconds(until),
    dangers: dangers.map(spell => ({ ...spell, from: seconds(spell.from), until: seconds(spell.until) })),
  }))

const kinds = Object.keys(dangerTexts) as Danger[]

export const readStretches = listOf(
  record({
    from: moment,
    until: optional(moment),
    dangers: listOf(record({ danger: oneOf(...kinds), from: moment, until: moment })),
  }),
)
