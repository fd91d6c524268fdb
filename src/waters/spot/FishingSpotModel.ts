import { reaction } from 'mobx'
import { gcj02 } from '../../common/coordinates'
import { LoadState } from '../../common/loading/LoadState'
import { makeModel } from '../../common/model'
import { showToast } from '../../common/popups/toast'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import type { PageLife } from '../../navigation/PageLife'
import { session } from '../../store/session'
import { correctPlace } from '../correction/correctPlace'
import { followIdOf, follows } from '../followedPlaces'
import { PlaceFollow } from '../PlaceFollow'
import type { MapPlace } from '../place'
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
    this.detail = new LoadState(life, signal => this.load(signal), {
      subject: place.id,
      known: spotDetails.known,
    })
    this.follow = new PlaceFollow(place)
    makeModel(this, { place: false, follow: false })
    whenFiguresChange(life, this.refresh)
    // Whether the user follows the spot depends on who he is.
    life.onEnd(reaction(() => session.signedIn && session.userId, this.refresh))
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
    const { lat, lng } = this.detail.value ?? {}
    if (lat === undefined || lng === undefined) return showToast('位置信息不可用')
    void navigateWithMapApp(this.name, gcj02(lat, lng))
  }

  /** As the page of a neighbour gets it; there is none for one without an id. */
  neighbour({ id, name = '未命名钓点', lat, lng }: NearbySpot): MapPlace | undefined {
    const { position } = this.place
    return id === undefined
      ? undefined
      : {
          ...this.place,
          ...{ id, name, address: undefined, source: 'spot-nearby', properties: {} },
          position: lat === undefined || lng === undefined ? position : gcj02(lat, lng),
        }
  }

  private async load(signal: AbortSignal): Promise<SpotDetail> {
    const asked = follows.asking()
    const detail = await fetchSpotDetail(this.place, signal)
    if (detail.followed !== undefined) follows.learn(asked, followIdOf(this.place), detail.followed)
    return detail
  }
}
