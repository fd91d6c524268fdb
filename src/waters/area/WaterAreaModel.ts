import { reaction } from 'mobx'
import { gcj02 } from '../../common/coordinates'
import { LoadState } from '../../common/loading/LoadState'
import { makeModel } from '../../common/model'
import { showToast } from '../../common/popups/toast'
import { askingForAnglers } from '../../community/anglers'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import type { PageLife } from '../../navigation/PageLife'
import { session } from '../../store/session'
import { correctPlace } from '../correction/correctPlace'
import { followIdOf, follows } from '../followedPlaces'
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
    life.onEnd(reaction(() => session.signedIn && session.userId, this.refresh))
  }

  get name(): string {
    return this.detail.value?.name ?? this.place.name
  }

  async refresh() {
    await Promise.all([this.detail.refresh(), this.tabs.refresh(), this.reviews.refresh()])
  }

  review() {
    void writeReview(this.place)
  }

  correct() {
    void correctPlace({ ...this.place, name: this.name }, this.detail.value?.layerType)
  }

  navigate() {
    const { lat, lng } = this.detail.value ?? {}
    if (lat === undefined || lng === undefined) return showToast('位置信息不可用')
    void navigateWithMapApp(this.name, gcj02(lat, lng))
  }

  private async load(signal: AbortSignal): Promise<WaterDetail> {
    const [asked, learnAnglers] = [follows.asking(), askingForAnglers()]
    const detail = await fetchWaterDetail(this.place, signal)
    if (detail.followed !== undefined) follows.learn(asked, followIdOf(this.place), detail.followed)
    learnAnglers(detail.anglers ?? [])
    return detail
  }
}
