import { compareStructural, observableRef, reaction } from 'mobx'
import { dayOf, halfHourOf, hourOf, minuteMs } from '../../base/chinaTime'
import type { Gcj02 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { optional, record, text } from '../../base/readers'
import { addDays } from '../../common/days'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { latestDangers } from '../../location/latestDangers'
import { isAtSameShore, isNear } from '../../location/nearness'
import { findPointAddress } from '../../location/placeNames'
import { type NamedPlace, resolvePlace } from '../../location/resolvePlace'
import { locateOnceAsked } from '../../location/startPosition'
import { trueNow } from '../../net/serverClock'
import type { Stretch } from '../../shared/sky/judgement'
import { preference } from '../../store/preferences'
import {
  fetchIndexFishData,
  fetchMapIndexData,
  findLastIndex,
  findLastIndexFish,
  type IndexSubject,
  keepIndex,
} from './api'
import { type FishIndexData, type FishingMethod, type IndexFish, readMethod, reckoned } from './fishIndexData'

const firstMethod: FishingMethod = 't'

/** From this hour on people plan the next day. */
const planning = 16

/** What the user fishes for is the same the next morning. */
const chosenFish = preference('index_fish', optional(record({ type: readMethod, fishId: text })))

export class FishingIndexModel {
  /** The species that are offered for the chosen method. */
  readonly fishList: LoadState<IndexFish[], FishingMethod>
  /** Of the chosen species at this place today. Without species or place nothing is loaded. */
  readonly index: LoadState<FishIndexData, IndexSubject>
  now = new Date(trueNow())
  place?: NamedPlace<Gcj02>
  /** The city, asked for when the place came without a name. */
  private readonly foundName: LoadState<string | undefined, Gcj02>
  private chosenFishId = chosenFish.get()?.fishId

  constructor(
    private readonly life: PageLife,
    private readonly given?: NamedPlace,
  ) {
    this.fishList = new LoadState<IndexFish[], FishingMethod>(life, fetchIndexFishData, {
      subject: chosenFish.get()?.type ?? firstMethod,
      known: findLastIndexFish,
    })
    this.index = new LoadState<FishIndexData, IndexSubject>(life, fetchMapIndexData, {
      subject: undefined,
      known: subject => findLastIndex(subject, { ofUser: !given }),
    })
    this.foundName = new LoadState<string | undefined, Gcj02>(
      life,
      async (signal, position) => (await findPointAddress(position, signal)).city,
      { subject: undefined },
    )
    makeModel<this, 'given' | 'life'>(this, { place: observableRef, given: false, life: false })
    life.onEnd(reaction(() => resolvePlace(given), this.follow, { fireImmediately: true }))
    if (!given) void locateOnceAsked()
    life.onEnd(reaction(() => this.subject, this.index.turnTo, { equals: compareStructural }))
    life.onEnd(reaction(() => this.index.value, this.prepare))
    life.every(minuteMs, this.tick)
    // The advice speaks of what is still to come.
    life.onEnd(reaction(() => halfHourOf(this.now), this.index.renew))
    life.onShownAgain(this.renew)
  }

  get fishingType(): FishingMethod {
    return this.fishList.subject ?? firstMethod
  }

  /** "厦门市钓鱼指数" */
  get title(): string {
    return `${this.place?.name ?? this.foundName.value ?? ''}钓鱼指数`
  }

  /** Of the hours at this place, as they were told last. */
  get dangers(): readonly Stretch[] {
    const { value, loadedAt, subject } = this.index
    const position = value?.position ?? this.place?.position
    if (!position) return []
    return latestDangers.at(position, value && subject && reckoned(value, subject.day), loadedAt)
  }

  /** The first one until the user chooses. */
  get selectedFish(): IndexFish | undefined {
    const offered = this.fishList.value ?? []
    return offered.find(fish => fish.fishId === this.chosenFishId) ?? offered[0]
  }

  /** Method and species change together; `offered` is the list of that method, from which the species was chosen. */
  commitFishSelection(type: FishingMethod, fishId: string, offered: IndexFish[]) {
    this.chosenFishId = fishId
    void chosenFish.set({ type, fishId })
    this.fishList.show(offered, type)
  }

  refresh() {
    return this.loadAnew('refresh')
  }

  private renew() {
    void this.loadAnew('renew')
  }

  private async loadAnew(how: 'refresh' | 'renew') {
    this.tick()
    const place = resolvePlace(this.given)
    const stays = !place || !this.place || isAtSameShore(place.position, this.place.position)
    if (!stays) this.goTo(place)
    if (this.fishList.status === 'loading') return
    await Promise.all([this.fishList[how](), stays ? this.index[how]() : this.index.turnTo(this.subject)])
  }

  /** Loads tomorrow, too, so that the phone has it where there is no network. */
  private prepare(shown: FishIndexData | undefined) {
    const { subject } = this
    if (!shown || !subject || this.index.since || hourOf(this.now) < planning) return
    void keepIndex(this.life.signal, { ...subject, day: dayOf(addDays(this.now, 1)) })
  }

  private tick() {
    this.now = new Date(trueNow())
  }

  /** A place near the shown one counts as the same until a refresh, so that a walking user causes no new load. */
  private follow(place: NamedPlace<Gcj02> | undefined) {
    const before = this.place?.position
    if (place && before && isNear(before, place.position)) {
      this.place = { position: before, name: place.name }
      return
    }
    this.goTo(place)
  }

  private goTo(place: NamedPlace<Gcj02> | undefined) {
    this.place = place
    void this.foundName.turnTo(place?.name ? undefined : place?.position)
  }

  private get subject(): IndexSubject | undefined {
    const fishId = this.selectedFish?.fishId
    if (!this.place || !fishId) return undefined
    return { day: dayOf(this.now), position: this.place.position, fishId, fishingType: this.fishingType }
  }
}
