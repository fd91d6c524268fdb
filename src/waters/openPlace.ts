import { text } from '../base/readers'
import { catchDetailPage } from '../catches/pages'
import { byKind, placeKind } from '../common/placeKind'
import { showToast } from '../common/popups/toast'
import { push } from '../navigation/stack'
import { tideDetailPage } from '../tides/pages'
import {
  fishingGroundPage,
  fishingSpotPage,
  marketPage,
  plainPlacePage,
  shopPage,
  waterAreaPage,
  waterLevelStationPage,
  waterQualityPage,
} from './pages'
import type { MapPlace } from './place'

type Open = (place: MapPlace) => Promise<unknown>

const at =
  (page: typeof plainPlacePage): Open =>
  place =>
    push(page, { place })

const pages = byKind<Open>({
  [placeKind.water]: at(waterAreaPage),
  [placeKind.spot]: at(fishingSpotPage),
  [placeKind.fishingGround]: at(fishingGroundPage),
  [placeKind.bridge]: at(plainPlacePage),
  [placeKind.catch]: ({ id }) => push(catchDetailPage, { id }),
  [placeKind.qualityStation]: at(waterQualityPage),
  [placeKind.levelStation]: at(waterLevelStationPage),
  [placeKind.tideStation]: openTideStation,
  [placeKind.shop]: at(shopPage),
  [placeKind.market]: at(marketPage),
  [placeKind.marker]: at(plainPlacePage),
})

/** Opens the page that suits the kind of place; resolves when it has closed. */
export async function openPlacePage(place: MapPlace): Promise<void> {
  const open = pages[place.placeType] ?? at(plainPlacePage)
  await open(place)
}

async function openTideStation({ id, name, stationNo = id }: MapPlace) {
  if (!stationNo.trim()) return showToast('站点信息异常，请稍后重试')
  await push(tideDetailPage, { stationNo, stationName: text(name) })
}
