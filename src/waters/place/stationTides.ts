/*
 * Builds a place model whose detail is one day's tides, loaded by way of tideDays.
 */
import { dayOf } from '../../base/chinaTime'
import type { PageLife } from '../../common/PageLife'
import { trueNow } from '../../net/serverClock'
import { tideDays } from '../../tides/station/tideDays'
import type { TideDetail } from '../../tides/station/tideDetail'
import { PlaceModel } from '../PlaceModel'
import type { MapPlace } from '../place'

/** Makes the model for a tide station without the tide page. */
export const stationTides = (place: MapPlace) => (life: PageLife) =>
  new PlaceModel<TideDetail>(life, place, {
    subject: place.id,
    // The day is worked out when loading starts, not when the model is made, so a load after
    // midnight asks for the new day.
    load: signal => tideDays(place.stationNo ?? place.id).load(signal, dayOf(trueNow())),
    withoutToday: tides => ({ ...tides, hours: [], fishingWindows: [], foragingWindows: [] }),
  })
