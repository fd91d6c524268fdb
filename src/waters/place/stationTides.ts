import { dayOf } from '../../base/chinaTime'
import { type Gcj02, gcj02, positionUnder } from '../../base/coordinates'
import { anyRecord, map, type Reader } from '../../base/readers'
import { presentTime } from '../../common/days'
import type { PageLife } from '../../common/PageLife'
import { fetchTideDay } from '../../tides/api'
import { readTideDetail, type TideDetail } from '../../tides/station/tideDetail'
import { PlaceModel } from '../PlaceModel'
import type { MapPlace } from '../place'

export type StationTides = TideDetail & { position?: Gcj02 }

const readPosition = positionUnder(gcj02, 'ns', 'ew')
const readStationTides: Reader<StationTides> = map(anyRecord, answer => {
  const tides = readTideDetail(answer)
  return tides && { ...tides, position: readPosition(answer) }
})

/** Makes the model for a tide station without the tide page. */
export const stationTides = (place: MapPlace) => (life: PageLife) =>
  new PlaceModel<StationTides>(life, place, {
    subject: place.id,
    load: async signal => {
      const { id, stationNo = id } = place
      return readStationTides(await fetchTideDay(stationNo, dayOf(presentTime()), signal))!
    },
    withoutToday: tides => ({ ...tides, hours: [], fishingWindows: [], foragingWindows: [] }),
  })
