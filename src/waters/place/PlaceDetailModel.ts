/*
 * Holds the state and actions behind a place's page. The place it was opened with is there at
 * once, and the detail is loaded on top of it; the getters merge the two, so the page has a name
 * and position before the answer arrives. Actions use the merged values, so other screens get what
 * the user sees here.
 */
import { type Gcj02, gcj02 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { placeKind } from '../../common/placeKind'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import { fetchPlaceDetail, findLastPlaceDetail } from '../api'
import { correctPlace } from '../correction/correctPlace'
import { learnFollowed } from '../followedPlaces'
import { PlaceFollow } from '../PlaceFollow'
import { callPhoneNumbers } from '../phone'
import type { MapPlace } from '../place'
import { ReviewsModel } from '../reviews/ReviewsModel'
import { writeReview } from '../reviews/writeReview'
import { whenFiguresChange } from '../whenFiguresChange'
import type { PlaceDetail } from './placeDetail'

/**
 * Typed as plain numbers because `includes` is asked about a `placeType` that may be a number
 * outside `placeKind`.
 */
const reviewedHere: number[] = [placeKind.shop, placeKind.market]

/** A place that has no page of its own kind. */
export class PlaceDetailModel {
  readonly follow: PlaceFollow
  detail: LoadState<PlaceDetail>
  /**
   * Stays undefined for kinds without reviews, so users of the model must check for it.
   */
  reviews?: ReviewsModel

  constructor(
    life: PageLife,
    readonly place: MapPlace,
  ) {
    this.follow = new PlaceFollow(place)
    const { placeType, id } = place
    // The fetch runs inside `learnFollowed`, so a reload passes through it as well. The signal
    // belongs to the load and is handed on to the request.
    this.detail = new LoadState(life, signal => learnFollowed(place, () => fetchPlaceDetail(place, signal)), {
      subject: { placeType, id },
      known: findLastPlaceDetail,
    })
    if (reviewedHere.includes(place.placeType)) this.reviews = new ReviewsModel(life, place)
    makeModel(this, { place: false, follow: false })
    whenFiguresChange(life, this.detail.refresh)
  }

  async refresh() {
    // Both reloads run side by side and this waits for both; without reviews the second entry is
    // undefined, which `Promise.all` accepts.
    await Promise.all([this.detail.refresh(), this.reviews?.refresh()])
  }

  /** The server's answer wins over what the map or a list said. */
  get name(): string {
    return this.detail.value?.name ?? this.place.name
  }

  get address(): string | undefined {
    return this.detail.value?.address ?? this.place.address
  }

  get position(): Gcj02 {
    const lat = this.detail.value?.lat ?? this.place.position.lat
    const lng = this.detail.value?.lng ?? this.place.position.lng
    // `??` passes over only null and undefined, so a coordinate of 0 from the server is kept.
    return gcj02(lat, lng)
  }

  get phoneText(): string | undefined {
    return this.detail.value?.phone
  }

  call() {
    // Does nothing until a detail with a phone text is there.
    if (this.phoneText) void callPhoneNumbers(this.phoneText)
  }

  review() {
    // The review gets a copy with the name shown on the page; `place` itself stays as it was
    // opened.
    void writeReview({ ...this.place, name: this.name })
  }

  async correct() {
    const place = { ...this.place, name: this.name }
    // The detail is fetched again only when `correctPlace` reports success; after a cancelled
    // correction nothing is reloaded.
    if (await correctPlace(place, this.detail.value?.layerDictType)) void this.detail.refresh()
  }

  navigate() {
    void navigateWithMapApp(this.name, this.position)
  }
}
