/*
 * Holds what the water level page shows: the station with its levels over a period, and the other
 * stations of its basin. The two load separately, and loads joins them for a common refresh.
 */
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import { Loads } from '../../common/loading/Loads'
import type { PageLife } from '../../common/PageLife'
import { openPlacePage } from '../openPlace'
import { PlaceModel } from '../PlaceModel'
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
  readonly station: PlaceModel<WaterLevelDetail, StationPeriod>
  readonly basinStations: LoadState<BasinStation[]>
  /**
   * Field initialisers run before the constructor's body, when station and basinStations are not
   * yet set, so they are looked up in a function.
   */
  readonly loads = new Loads(() => [this.station.loads, this.basinStations])

  constructor(life: PageLife, place: MapPlace) {
    this.station = new PlaceModel(life, place, {
      subject: { id: place.id, days: firstDays },
      load: (signal, period) => fetchGreatWaterDetail(period, signal),
      known: findGreatWaterDetail,
      // Each reading tells its day.
      withoutToday: level => level,
    })
    // Asks by station alone; the period chips move just the station's own detail.
    this.basinStations = new LoadState(life, signal => fetchRiverBasinStations(place.id, signal))
    makeModel(this)
  }

  /** Opened with the position of this station, until its own comes with its details. */
  openBasinStation({ code, name }: BasinStation) {
    // A basin station without a name is opened under this station's name.
    const { place } = this.station
    void openPlacePage({ ...place, id: code, name: name ?? place.name })
  }
}
