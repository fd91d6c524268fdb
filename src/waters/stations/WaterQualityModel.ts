/*
 * Holds the station that the water quality page shows, and turns its latest record into texts.
 * Loading is left to PlaceModel, fed by the two functions from the api.
 */
import { makeModel } from '../../base/model'
import type { PageLife } from '../../common/PageLife'
import { push } from '../../navigation/stack'
import { PlaceModel } from '../PlaceModel'
import { indicatorHistoryPage } from '../pages'
import type { MapPlace } from '../place'
import { fetchWaterQualityDetail, findWaterQualityDetail } from './api'
import { formatIndicatorValue, type IndicatorKey, noValue, type WaterQualityStation } from './waterQuality'

export class WaterQualityModel {
  readonly station: PlaceModel<WaterQualityStation, string>

  constructor(life: PageLife, place: MapPlace) {
    this.station = new PlaceModel(life, place, {
      subject: place.id,
      load: (signal, id) => fetchWaterQualityDetail(id, signal),
      known: findWaterQualityDetail,
    })
    // Comes after station is set, so that the model is complete when it is handed over.
    makeModel(this)
  }

  valueText(indicator: IndicatorKey): string {
    return formatIndicatorValue(this.station.detail.value?.waterQualityRecord?.[indicator])
  }

  openHistory(indicator: IndicatorKey) {
    const currentValue = this.valueText(indicator)
    // Checked here too, so the rule holds for callers other than the card.
    if (currentValue === noValue) return
    const { place, name } = this.station
    void push(indicatorHistoryPage, { stationId: place.id, stationName: name, indicator, currentValue })
  }
}
