import { type Gcj02, gcj02 } from '../../common/coordinates'
import { LoadState } from '../../common/loading/LoadState'
import { makeModel } from '../../common/model'
import { type LooseRecord, number, text, yesNo } from '../../common/values'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import type { PageLife } from '../../navigation/PageLife'
import { fetchPlaceDetail } from '../api'
import { followIdOf, follows } from '../followedPlaces'
import { PlaceFollow } from '../PlaceFollow'
import { callPhoneNumbers, placePhoneText } from '../phone'
import type { MapPlace } from '../place'

/** A place that has no page of its own kind. */
export class PlaceDetailModel {
  readonly follow: PlaceFollow
  detail: LoadState<LooseRecord>

  constructor(
    life: PageLife,
    readonly place: MapPlace,
  ) {
    this.follow = new PlaceFollow(place)
    this.detail = new LoadState(life, signal => this.load(signal))
    makeModel(this, { place: false, follow: false })
  }

  private async load(signal: AbortSignal): Promise<LooseRecord> {
    const asked = follows.asking()
    const detail = await fetchPlaceDetail(this.place, signal)
    const followed = yesNo(detail.followed)
    if (followed !== undefined) follows.learn(asked, followIdOf(this.place), followed)
    return detail
  }

  /** The server's answer wins over what the map or a list said. */
  get name(): string {
    return text(this.detail.value?.name) ?? this.place.name
  }

  get address(): string | undefined {
    return text(this.detail.value?.address) ?? this.place.address
  }

  get position(): Gcj02 {
    const lat = number(this.detail.value?.lat) ?? this.place.position.lat
    const lng = number(this.detail.value?.lon) ?? this.place.position.lng
    return gcj02(lat, lng)
  }

  get phoneText(): string | undefined {
    return this.detail.value && placePhoneText(this.detail.value)
  }

  call() {
    if (this.phoneText) void callPhoneNumbers(this.phoneText)
  }

  navigate() {
    void navigateWithMapApp(this.name, this.position)
  }
}
