import { dayOf } from '../../base/chinaTime'
import type { PageLife } from '../../common/PageLife'
import { trueNow } from '../../net/serverClock'
import { fetchTideDay } from '../../tides/api'
import { readTideDetail, type TideDetail } from '../../tides/station/tideDetail'
import { PlaceModel } from '../PlaceModel'
import type { MapPlace } from '../place'

/** Makes the model for a tide station without the tide page. */
export const stationTides = (place: MapPlace) => (life: PageLife) =>
  new PlaceModel<TideDetail>(life, place, {
    subject: place.id,
    load: async signal => {
      const { id, stationNo = id } = place
      return readTideDetail(await fetchTideDay(stationNo, dayOf(trueNow()), signal))!
    },
    withoutToday: tides => ({ ...tides, hours: [], fishingWindows: [], foragingWindows: [] }),
  })
