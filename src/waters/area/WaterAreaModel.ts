import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { askingForAnglers } from '../../community/anglers'
import { whenUserChanges } from '../../store/session'
import { correctPlace } from '../correction/correctPlace'
import { learnFollowed } from '../followedPlaces'
import { navigateToPlaceOf } from '../navigateToPlaceOf'
import { PlaceFollow } from '../PlaceFollow'
import type { MapPlace } from '../place'
import { ReviewsModel } from '../reviews/ReviewsModel'
import { writeReview } from '../reviews/writeReview'
import { whenFiguresChange } from '../whenFiguresChange'
import { fetchWaterDetail, waterDetails } from './api'
import { WaterTabsModel } from './WaterTabsModel'
import type { WaterDetail } from './waterDetail'

/** The page of a lake or river. */
export class WaterAreaModel {
  readonly follow: PlaceFollow
  readonly tabs: WaterTabsModel
  readonly reviews: ReviewsModel
  detail: LoadState<WaterDetail, string>

  constructor(
    life: PageLife,
    readonly place: MapPlace,
  ) {
    this.detail = new LoadState(life, signal => this.load(signal), {
      subject: place.id,
      known: waterDetails.known,
    })
    this.tabs = new WaterTabsModel(life, place)
    this.reviews = new ReviewsModel(life, place)
    this.follow = new PlaceFollow(place)
    makeModel(this, { place: false, follow: false, tabs: false, reviews: false })
    whenFiguresChange(life, () => Promise.all([this.detail.refresh(), this.tabs.refresh()]))
    // What the user follows and has praised depends on who he is.
    life.onEnd(whenUserChanges(this.refresh))
  }

  get name(): string {
    return this.detail.value?.name ?? this.place.name
  }

  async refresh() {
    await Promise.all([this.detail.refresh(), this.tabs.refresh(), this.reviews.refresh()])
  }

  review() {
    void writeReview({ ...this.place, name: this.name })
  }

  correct() {
    void correctPlace({ ...this.place, name: this.name }, this.detail.value?.layerType)
  }

  navigate() {
    navigateToPlaceOf(this.name, this.detail.value)
  }

  private async load(signal: AbortSignal): Promise<WaterDetail> {
    const learnAnglers = askingForAnglers()
    const detail = await learnFollowed(this.place, () => fetchWaterDetail(this.place, signal))
    learnAnglers(detail.anglers ?? [])
    return detail
  }
}
