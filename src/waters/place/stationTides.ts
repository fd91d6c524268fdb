import { dayOf } from '../../base/chinaTime'
import { anyRecord, map, named, number, optional, type Reader, record } from '../../base/readers'
import { presentTime } from '../../common/days'
import type { PageLife } from '../../common/PageLife'
import { fetchTideDay } from '../../tides/api'
import { readTideDetail, type TideDetail } from '../../tides/station/tideDetail'
import { PlaceModel } from '../PlaceModel'
import type { MapPlace } from '../place'

export type StationTides = TideDetail & { lat?: number; lng?: number }

const readPosition = record({ lat: named('ns', optional(number)), lng: named('ew', optional(number)) })
const readStationTides: Reader<StationTides> = map(anyRecord, answer => {
  const tides = readTideDetail(answer)
  return tides && { ...tides, ...readPosition(answer) }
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
