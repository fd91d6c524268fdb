/*
 * Holds the state of a spot's page: its detail, whether the user follows it, and what the buttons
 * do. The detail is loaded through `learnFollowed`, and asked for again when figures change or
 * another user signs in. Until it is there, the name comes from the `MapPlace` that opened the
 * page, and the actions use whichever name is current.
 */
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { whenUserChanges } from '../../store/session'
import { correctPlace } from '../correction/correctPlace'
import { learnFollowed } from '../followedPlaces'
import { navigateToPlaceOf } from '../navigateToPlaceOf'
import { PlaceFollow } from '../PlaceFollow'
import { type MapPlace, positionOr } from '../place'
import { writeReview } from '../reviews/writeReview'
import { whenFiguresChange } from '../whenFiguresChange'
import { fetchSpotDetail, spotDetails } from './api'
import type { NearbySpot, SpotDetail } from './spotDetail'

export class FishingSpotModel {
  readonly follow: PlaceFollow
  detail: LoadState<SpotDetail, string>

  constructor(
    life: PageLife,
    readonly place: MapPlace,
  ) {
    this.detail = new LoadState(life, signal => learnFollowed(place, () => fetchSpotDetail(place, signal)), {
      subject: place.id,
      known: spotDetails.known,
    })
    this.follow = new PlaceFollow(place)
    makeModel(this, { place: false, follow: false })
    // `refresh` is handed over as a bare function though it uses `this`, so `makeModel` has to
    // come before.
    whenFiguresChange(life, this.refresh)
    // Whether the user follows the spot depends on who he is.
    life.onEnd(whenUserChanges(this.refresh))
  }

  get name(): string {
    return this.detail.value?.name ?? this.place.name
  }

  refresh() {
    void this.detail.refresh()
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

  /** As the page of a neighbour gets it; there is none for one without an id. */
  neighbour(spot: NearbySpot): MapPlace | undefined {
    // The default name steps in only when `name` is undefined. The spread starts from this spot,
    // so what is not replaced, such as `placeType`, carries over. `address` is cleared on purpose:
    // otherwise the neighbour would show this spot's address.
    const { id, name = '未命名钓点' } = spot
    return id === undefined
      ? undefined
      : {
          ...this.place,
          ...{ id, name, address: undefined, source: 'spot-nearby', properties: {} },
          position: positionOr(spot, this.place.position),
        }
  }
}
