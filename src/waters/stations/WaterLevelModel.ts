import { gcj02 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import { push } from '../../navigation/stack'
import { correctPlace } from '../correction/correctPlace'
import { PlaceFollow } from '../PlaceFollow'
import { waterLevelStationPage } from '../pages'
import type { MapPlace } from '../place'
import {
  fetchGreatWaterDetail,
  fetchRiverBasinStations,
  findGreatWaterDetail,
  type StationPeriod,
} from './api'
import { firstDays } from './PeriodChips'
import type { BasinStation, WaterLevelDetail } from './waterLevel'

export class WaterLevelModel {
  readonly follow: PlaceFollow
  detail: LoadState<WaterLevelDetail, StationPeriod>
  basinStations: LoadState<BasinStation[]>

  constructor(
    life: PageLife,
    readonly place: MapPlace,
  ) {
    this.follow = new PlaceFollow(place)
    this.detail = new LoadState(life, (signal, period) => fetchGreatWaterDetail(period, signal), {
      subject: { id: place.id, days: firstDays },
      known: findGreatWaterDetail,
    })
    this.basinStations = new LoadState(life, signal => fetchRiverBasinStations(place.id, signal))
    makeModel(this, { place: false, follow: false })
  }

  get name(): string {
    return this.detail.value?.name ?? this.place.name
  }

  async refresh() {
    await Promise.all([this.detail.refresh(), this.basinStations.refresh()])
  }

  /** Its position comes with its own details. */
  openBasinStation({ code, name = this.place.name }: BasinStation) {
    const { properties } = this.place
    const place = {
      ...this.place,
      id: code,
      name,
      properties: { ...properties, pointId: code, id: code, code, name },
    }
    void push(waterLevelStationPage, { place })
  }

  correct() {
    void correctPlace({ ...this.place, name: this.name })
  }

  navigate() {
    const { lat = this.place.position.lat, lon = this.place.position.lng } = this.detail.value ?? {}
    void navigateWithMapApp(this.name, gcj02(lat, lon))
  }
}
