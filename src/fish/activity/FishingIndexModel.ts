import { compareStructural, observableRef, reaction } from 'mobx'
import type { Gcj02 } from '../../common/coordinates'
import { dateOnly } from '../../common/days'
import { errorText, LoadState } from '../../common/loading/LoadState'
import { Latest } from '../../common/loading/latest'
import { makeModel } from '../../common/model'
import { findPointAddress } from '../../location/placeNames'
import { isNear, type NamedPlace, resolvePlace } from '../../location/resolvePlace'
import type { PageLife } from '../../navigation/PageLife'
import { logWarning } from '../../platform/log'
import { fetchIndexFishData, fetchMapIndexData, type IndexSubject } from './api'
import type { FishIndexData, FishingMethod, IndexFish } from './fishIndexData'

const minute = 60_000

export class FishingIndexModel {
  fishingType: FishingMethod = 't'
  /** What is offered for the method in force. */
  fishList: LoadState<IndexFish[]>
  /** Of the chosen species at this place today; missing while there is none. */
  indexData?: FishIndexData
  /** Why there is none, for the user. */
  indexMessage?: string
  /** What is shown still belongs to the former choice. */
  indexLoading = false
  now = new Date()
  place?: NamedPlace<Gcj02>
  /** Found out for a place that came without a name. */
  private foundName?: string
  private chosenFishId?: string
  private shownSubject?: IndexSubject
  private given?: NamedPlace
  private readonly latestIndex: Latest
  private readonly latestName: Latest

  constructor(life: PageLife, given?: NamedPlace) {
    this.given = given
    this.latestIndex = new Latest(life)
    this.latestName = new Latest(life)
    this.fishList = new LoadState(life, signal => fetchIndexFishData(this.fishingType, signal))
    const plain = {
      place: observableRef,
      given: observableRef,
      shownSubject: false,
      latestIndex: false,
      latestName: false,
    } as const
    makeModel<this, keyof typeof plain>(this, { ...plain, indexData: observableRef })
    life.onEnd(reaction(() => resolvePlace(this.given), this.follow, { fireImmediately: true }))
    life.onEnd(reaction(() => this.subject, this.loadIndex, { equals: compareStructural }))
    life.every(minute, this.tick)
    life.onShownAgain(this.refresh)
  }

  /** "厦门市钓鱼指数" */
  get title(): string {
    return `${this.place?.name ?? this.foundName ?? ''}钓鱼指数`
  }

  /** The first one until the user chooses. */
  get selectedFish(): IndexFish | undefined {
    const offered = this.fishList.value ?? []
    return offered.find(fish => fish.fishId === this.chosenFishId) ?? offered[0]
  }

  /** A tab's place changes while the tab lives. */
  showPlace(given: NamedPlace | undefined) {
    this.given = given
  }

  /** Method and species change together; `offered` is the list of that method, from which the species was chosen. */
  commitFishSelection(type: FishingMethod, fishId: string, offered: IndexFish[]) {
    this.fishingType = type
    this.chosenFishId = fishId
    this.fishList.show(offered)
  }

  async refresh() {
    this.tick()
    if (this.fishList.status === 'loading') return
    await Promise.all([this.fishList.refresh(), this.loadIndex(this.subject)])
  }

  private tick() {
    this.now = new Date()
  }

  /** Steps of the user are no other place. */
  private follow(place: NamedPlace<Gcj02> | undefined) {
    const before = this.place?.position
    if (place && before && isNear(before, place.position)) {
      this.place = { position: before, name: place.name }
      return
    }
    this.place = place
    this.foundName = undefined
    void this.findName()
  }

  private async findName() {
    if (!this.place || this.place.name) return this.latestName.cancel()
    const { position } = this.place
    await this.latestName.run(
      signal => findPointAddress(position, signal),
      address => {
        this.foundName = address.city
      },
      // The page is as useful without its place's name.
      () => undefined,
    )
  }

  private get subject(): IndexSubject | undefined {
    const fishId = this.selectedFish?.fishId
    if (!this.place || !fishId) return undefined
    return { day: dateOnly(this.now), position: this.place.position, fishId, fishingType: this.fishingType }
  }

  private async loadIndex(subject: IndexSubject | undefined) {
    if (!subject) {
      this.latestIndex.cancel()
      return this.showIndex()
    }
    this.indexLoading = true
    await this.latestIndex.run(
      signal => fetchMapIndexData(subject, signal),
      index => this.showIndex(subject, index),
      error => {
        logWarning('获取钓鱼指数失败', error)
        // Out at sea without a signal, this morning's index still holds.
        if (compareStructural(subject, this.shownSubject)) this.indexLoading = false
        else this.showIndex(undefined, undefined, errorText(error))
      },
    )
  }

  private showIndex(subject?: IndexSubject, index?: FishIndexData, message?: string) {
    this.shownSubject = subject
    this.indexData = index
    this.indexMessage = message
    this.indexLoading = false
  }
}
