import { observableRef, runInAction } from 'mobx'
import { dayOf, hourMs, midnightOf } from '../base/chinaTime'
import { convertCoordinates, type Position, readWgs84 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { isTrue, listOf, moment, record, secondsOf } from '../base/readers'
import { trueNow } from '../net/serverClock'
import { logWarning } from '../platform/log'
import { haversineMeters } from '../shared/distance'
import type { Danger } from '../shared/sky/danger'
import {
  type Judged,
  judged,
  judgedAhead,
  type Stretch,
  seenFrom,
  writeDangers,
} from '../shared/sky/judgement'
import { LargeStore } from '../store/database'
import { isAtSameShore, isNear, isUnderSameSky, neighbourhoodsBetween } from './nearness'

/** What an answer has told of a place's hours from its day on. */
interface Told {
  position: Position
  time: Date
  /** So far it reaches. */
  until: Date
  dangers: readonly Stretch[]
  /** Else it may be about a pond, and is no sign of a calm sea. */
  knowsWaves: boolean
}

const readTold = listOf(
  record({ ...judged, position: readWgs84, time: moment, until: moment, knowsWaves: isTrue }),
)

/** Milliseconds within which of several lists the nearest says more than the newest. */
const asNew = 6 * hourMs

const most = 20

/**
 * Answers are kept for hours, each page has its own, and a storm may have come up since. So the last that the server
 * has said about a place's dangers holds on all pages there.
 */
export class LatestDangers {
  /** The newest first. */
  private told: readonly Told[] = []
  private recalled?: Promise<void>

  constructor(private readonly store: Pick<LargeStore<unknown>, 'get' | 'set'>) {
    makeModel<this, 'told' | 'recalled' | 'store'>(this, {
      told: observableRef,
      recalled: false,
      store: false,
    })
  }

  /** @param until how far a list reaches that the phone has made itself */
  learn(
    position: Position | undefined,
    { dangers, knowsWaves = false }: Partial<Judged>,
    until = new Date(midnightOf(dayOf(trueNow())) + judgedAhead),
  ) {
    if (!position || !dangers) return
    const time = new Date(trueNow())
    const own = { position, time, until, dangers: dangers.filter(each => !isFlood(each)), knowsWaves }
    this.told = [own, ...this.told.filter(other => !replaces(own, other))].slice(0, most)
    void this.recall().then(() => this.keep())
  }

  /** Of an answer that is on its way, about the present day and a place. */
  async learnFrom<T extends Judged & { position?: Position }>(
    asked: Promise<T>,
    position?: Position,
  ): Promise<T> {
    const answer = await asked
    this.learn(position ?? answer.position, answer)
    return answer
  }

  /**
   * What holds at a place, as whoever stands there sees it.
   * @param told what the page's own answer says, and when that came
   * @param from when the hours begin of which the page speaks
   */
  at(
    position: Position,
    told: Partial<Judged> = {},
    time = new Date(0),
    from = new Date(trueNow()),
  ): readonly Stretch[] {
    void this.recall()
    const { dangers, knowsWaves = false, reckoned = [], ground } = told
    const own = dangers && { position, time, until: endless, dangers, knowsWaves }
    const lists = [...(own ? [own] : []), ...this.heardAround(position, from)]
    const air = newestAround(position, lists)
    if (!air) return reckoned
    const isInland = own !== undefined && !knowsWaves && !own.dangers.some(isOfWaves)
    const waves = isInland ? [] : wavesAt(position, lists)
    // A calm that was heard before doesn't tell what this answer says that nobody knows.
    const ofSea = waves.length > 0 || knowsWaves ? waves : (dangers ?? reckoned).filter(isOfSea)
    const heard = [...new Set([...ofSea, ...air.dangers.filter(each => !isOfWaves(each))])]
    // A flood is a river's own, and so is what comes after the list's end.
    const isOwn = (stretch: Stretch) => isFlood(stretch) || stretch.from >= air.until
    return seenFrom(ground, [...(dangers ?? []).filter(isOwn), ...heard.filter(each => !isOwn(each))])
  }

  private heardAround(position: Position, from: Date): Told[] {
    return this.told.filter(
      each =>
        // A clock gone wrong may have dated one into the future.
        each.time.getTime() < trueNow() + hourMs &&
        from < each.until &&
        isUnderSameSky(each.position, position),
    )
  }

  /** Reads what the phone has kept. */
  recall(): Promise<void> {
    this.recalled ??= this.readKept().catch(error => logWarning('读取最近的预警失败', error))
    return this.recalled
  }

  private async readKept() {
    const kept = readTold(await this.store.get('all')) ?? []
    runInAction(() => {
      const isNew = (other: Told) => !this.told.some(each => replaces(each, other))
      this.told = [
        ...this.told,
        ...kept.flatMap(({ dangers, ...each }) => (dangers ? { ...each, dangers } : [])).filter(isNew),
      ]
    })
  }

  private async keep() {
    const rows = this.told.map(({ position, time, until, dangers, knowsWaves }) => ({
      position: convertCoordinates(position, 'wgs84'),
      time: secondsOf(time),
      until: secondsOf(until),
      dangers: writeDangers(dangers),
      knowsWaves,
    }))
    await this.store.set('all', rows).catch(error => logWarning('保存最近的预警失败', error))
  }
}

const endless = new Date(8.64e15)

/** A list of the same place that knows of waves is worth more than one that doesn't. */
const replaces = (newer: Told, older: Told) =>
  isAtSameShore(newer.position, older.position) && (newer.knowsWaves || !older.knowsWaves)

function amongNewest(lists: readonly Told[]): Told[] {
  const newest = Math.max(...lists.map(({ time }) => time.getTime()))
  return lists.filter(({ time }) => newest - time.getTime() < asNew)
}

const byAge = (a: Told, b: Told) => b.time.getTime() - a.time.getTime()

/** Of the lists that are about as new as the newest, that of the nearest place; of one neighbourhood the newest. */
const newestAround = (position: Position, lists: readonly Told[]): Told | undefined =>
  amongNewest(lists).toSorted(
    (a, b) =>
      neighbourhoodsBetween(a.position, position) - neighbourhoodsBetween(b.position, position) ||
      byAge(a, b),
  )[0]

/**
 * Waves differ from one shore to the next, so the nearest list that knows them holds, and a newer one nearby may only add
 * some.
 */
function wavesAt(position: Position, lists: readonly Told[]): readonly Stretch[] {
  const [nearest, ...others] = amongNewest(lists.filter(({ knowsWaves }) => knowsWaves)).toSorted(
    (a, b) => haversineMeters(a.position, position) - haversineMeters(b.position, position) || byAge(a, b),
  )
  if (!nearest) return []
  const newer = others.filter(each => each.time > nearest.time && isNear(each.position, position))
  const told = [nearest, ...newer].map(({ dangers }) => dangers.filter(isOfSea))
  return told.find(dangers => dangers.length > 0) ?? []
}

const hasAny =
  (...kinds: Danger[]) =>
  ({ dangers }: Stretch) =>
    dangers.some(({ danger }) => kinds.includes(danger))
const isFlood = hasAny('flood')
const isOfWaves = hasAny('swell', 'unknownWaves')
/** The highest waves are a storm. */
const isOfSea = hasAny('swell', 'unknownWaves', 'storm')

export const latestDangers = new LatestDangers(new LargeStore('dangers'))
