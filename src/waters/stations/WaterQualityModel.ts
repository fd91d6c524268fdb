import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { navigateWithMapApp } from '../../location/navigateWithMapApp'
import { push } from '../../navigation/stack'
import { correctPlace } from '../correction/correctPlace'
import { PlaceFollow } from '../PlaceFollow'
import { indicatorHistoryPage } from '../pages'
import type { MapPlace } from '../place'
import { fetchWaterQualityDetail, findWaterQualityDetail } from './api'
import { formatIndicatorValue, type IndicatorKey, noValue, type WaterQualityStation } from './waterQuality'

export class WaterQualityModel {
  readonly follow: PlaceFollow
  station: LoadState<WaterQualityStation, string>

  constructor(
    life: PageLife,
    readonly place: MapPlace,
  ) {
    this.follow = new PlaceFollow(place)
    this.station = new LoadState(life, (signal, id) => fetchWaterQualityDetail(id, signal), {
      subject: place.id,
      known: findWaterQualityDetail,
    })
    makeModel(this, { place: false, follow: false })
  }

  get name(): string {
    return this.station.value?.name ?? this.place.name
  }

  valueText(indicator: IndicatorKey): string {
    return formatIndicatorValue(this.station.value?.waterQualityRecord?.[indicator])
  }

  openHistory(indicator: IndicatorKey) {
    const currentValue = this.valueText(indicator)
    if (currentValue === noValue) return
    const { id } = this.place
    void push(indicatorHistoryPage, { stationId: id, stationName: this.name, indicator, currentValue })
  }

  correct() {
    void correctPlace({ ...this.place, name: this.name })
  }

  navigate() {
    void navigateWithMapApp(this.name, this.place.position)
  }
}
