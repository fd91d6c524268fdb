import { observableRef, runInAction } from 'mobx'
import { dayOf, hourMs, midnightOf } from '../base/chinaTime'
import { convertCoordinates, type Position, readWgs84 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { listOf, moment, record, secondsOf } from '../base/readers'
import { trueNow } from '../net/serverClock'
import { logWarning } from '../platform/log'
import { concernsEverybody } from '../shared/sky/danger'
import { type Judged, judged, judgedAhead, type Stretch, writeDangers } from '../shared/sky/judgement'
import { LargeStore } from '../store/database'
import { currentLocation } from './currentLocation'
import { isNear, isUnderSameSky } from './nearness'

/** What an answer has told of a place's hours from its day on. */
interface Told {
  position: Position
  time: Date
  /** So far it reaches. */
  until: Date
  dangers: readonly Stretch[]
}

const readTold = listOf(record({ position: readWgs84, time: moment, until: moment, ...judged }))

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
    { dangers }: Pick<Judged, 'dangers'>,
    until = new Date(midnightOf(dayOf(trueNow())) + judgedAhead),
  ) {
    if (!position || !dangers) return
    const own = { position, time: new Date(trueNow()), until, dangers: dangers.filter(isOfAir) }
    this.told = [own, ...this.told.filter(other => !isNear(other.position, position))].slice(0, most)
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
   * What holds at a place.
   * @param told what the page's own answer says, and when that came
   * @param from when the hours begin of which the page speaks
   */
  at(
    position: Position,
    told: Partial<Judged> = {},
    time?: Date,
    from = new Date(trueNow()),
  ): readonly Stretch[] {
    void this.recall()
    const { dangers: own = [], isExposed } = told
    const last = this.lastAt(position)
    if (!last || (time && time >= last.time) || from >= last.until) return own
    const { until, dangers } = last
    // A list without waves may be about a lake beside the sea.
    const isOfSea = dangers.some(isOfWaves)
    return [
      // A flood is a place's own.
      ...own.filter(
        stretch => !isOfAir(stretch) || (isOfWaves(stretch) && !isOfSea) || stretch.from >= until,
      ),
      ...dangers
        .filter(({ from }) => from < until)
        .map(stretch => ({ ...stretch, isForEverybody: isExposed || concernsAll(stretch) })),
    ]
  }

  private lastAt(position: Position): Told | undefined {
    // A clock gone wrong may have dated one into the future.
    const past = this.told.filter(({ time }) => time.getTime() < trueNow() + hourMs)
    const near = past.find(each => isNear(each.position, position))
    if (near || past.length === 0) return near
    // Out at sea each page about the user's place stands in with what it knows of the harbour, or of somewhere else.
    const { position: user } = currentLocation
    return user && isNear(user, position) ? past.find(each => isUnderSameSky(each.position, user)) : undefined
  }

  /** Reads what the phone has kept. */
  recall(): Promise<void> {
    this.recalled ??= this.readKept().catch(error => logWarning('读取最近的预警失败', error))
    return this.recalled
  }

  private async readKept() {
    const kept = readTold(await this.store.get('all')) ?? []
    runInAction(() => {
      const isNew = ({ position }: Told) => !this.told.some(each => isNear(each.position, position))
      this.told = [
        ...this.told,
        ...kept.flatMap(({ dangers, ...each }) => (dangers ? { ...each, dangers } : [])).filter(isNew),
      ]
    })
  }

  private async keep() {
    const rows = this.told.map(({ position, time, until, dangers }) => ({
      position: convertCoordinates(position, 'wgs84'),
      time: secondsOf(time),
      until: secondsOf(until),
      ...writeDangers(dangers, {}),
    }))
    await this.store.set('all', rows).catch(error => logWarning('保存最近的预警失败', error))
  }
}

const isOfAir = ({ dangers }: Stretch) => dangers.every(({ danger }) => danger !== 'flood')
const isOfWaves = ({ dangers }: Stretch) =>
  dangers.some(({ danger }) => danger === 'swell' || danger === 'unknownWaves')
const concernsAll = ({ dangers }: Stretch) => dangers.some(({ danger }) => concernsEverybody(danger))

export const latestDangers = new LatestDangers(new LargeStore('dangers'))
