import { text } from '../base/values'
import { catchDetailPage } from '../catches/pages'
import { placeKind } from '../common/placeKind'
import { showToast } from '../common/popups/toast'
import { push } from '../navigation/stack'
import { tideDetailPage } from '../tides/pages'
import {
  fishingGroundPage,
  fishingSpotPage,
  placeDetailPage,
  waterAreaPage,
  waterLevelStationPage,
  waterQualityPage,
} from './pages'
import type { MapPlace } from './place'

/** Kinds of places that have a page of their own. */
const ownPages: Record<number, typeof placeDetailPage> = {
  [placeKind.water]: waterAreaPage,
  [placeKind.fishingGround]: fishingGroundPage,
  [placeKind.spot]: fishingSpotPage,
  [placeKind.qualityStation]: waterQualityPage,
  [placeKind.levelStation]: waterLevelStationPage,
}

/** Opens the page that suits the kind of place; resolves when it has closed. */
export async function openPlacePage(place: MapPlace): Promise<void> {
  if (place.placeType === placeKind.tideStation) await openTideStation(place)
  else if (place.placeType === placeKind.catch) await push(catchDetailPage, { id: place.id })
  else await push(ownPages[place.placeType] ?? placeDetailPage, { place })
}

async function openTideStation({ id, name, properties }: MapPlace) {
  const stationNo = text(properties.stationNo) ?? text(properties.station_no) ?? text(id)
  if (!stationNo) return showToast('站点信息异常，请稍后重试')
  const stationName = text(properties.stationName) ?? text(properties.station_name) ?? text(name)
  await push(tideDetailPage, { stationNo, stationName })
}
