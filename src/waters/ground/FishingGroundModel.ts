import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import { correctPlace } from '../correction/correctPlace'
import { learnFollowed } from '../followedPlaces'
import { PlaceFollow } from '../PlaceFollow'
import { callPhoneNumbers } from '../phone'
import { type MapPlace, positionOr } from '../place'
import { ReviewsModel } from '../reviews/ReviewsModel'
import { writeReview } from '../reviews/writeReview'
import { whenFiguresChange } from '../whenFiguresChange'
import { fetchFishingGround, findLastGround } from './api'
import type { FishingGround } from './fishingGround'

export type GroundTab = 'info' | 'rules' | 'reviews'

export class FishingGroundModel {
  readonly follow: PlaceFollow
  readonly reviews: ReviewsModel
  ground: LoadState<FishingGround, string>
  tab: GroundTab = 'info'

  constructor(
    private readonly life: PageLife,
    readonly place: MapPlace,
  ) {
    this.follow = new PlaceFollow(place)
    this.reviews = new ReviewsModel(life, place)
    this.ground = new LoadState(
      life,
      signal => learnFollowed(place, () => fetchFishingGround(place, signal)),
      { subject: place.id, known: findLastGround },
    )
    makeModel<this, 'life'>(this, { life: false, place: false, follow: false, reviews: false })
    whenFiguresChange(life, this.ground.refresh)
  }

  get name(): string {
    return this.ground.value?.name ?? this.place.name
  }

  choose(tab: GroundTab) {
    this.tab = tab
  }

  async refresh() {
    await Promise.all([this.ground.refresh(), this.reviews.refresh()])
  }

  async review() {
    const placeType = this.ground.value?.layerDictType || this.place.placeType
    const written = await writeReview({ id: this.place.id, placeType, name: this.name })
    if (written && this.life.open) this.choose('reviews')
  }

  correct() {
    void correctPlace({ ...this.place, name: this.name }, this.ground.value?.layerDictType)
  }

  call() {
    const { contactPhone } = this.ground.value ?? {}
    if (contactPhone) void callPhoneNumbers(contactPhone)
    else showToast('暂无联系电话')
  }

  navigate() {
    void navigateWithMapApp(this.name, positionOr(this.ground.value ?? {}, this.place.position))
  }
}
