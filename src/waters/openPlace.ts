/*
 * Maps the kind of a map place to the page that shows it and pushes that page on the navigation
 * stack. Callers hand a `MapPlace` to `openPlacePage`, which looks up an opener in the `pages`
 * table and awaits it. Openers made by `onPage` pass the whole place on, while catches and tide
 * stations go to pages of other features that take their own parameters.
 */
import type { ComponentType } from 'react'
import { text } from '../base/readers'
import { catchDetailPage } from '../catches/pages'
import { showToast } from '../common/popups/toast'
import { page } from '../navigation/page'
import { push } from '../navigation/stack'
import { byKind, placeKind } from '../shared/placeKind'
import { tideDetailPage } from '../tides/pages'
import type { MapPlace } from './place'

type Open = (place: MapPlace) => Promise<unknown>

/**
 * The page is wrapped once, when the table is built, and each opening pushes that same wrapper
 * with another place. The import sits inside a function, so building the table loads none of these
 * pages.
 */
function onPage(importPage: () => Promise<ComponentType<{ place: MapPlace }>>): Open {
  const placePage = page(importPage)
  return place => push(placePage, { place })
}

/** For kinds without a page of their own. */
export const openPlainPlacePage = onPage(() => import('./place/PlainPlacePage').then(m => m.PlainPlacePage))

/**
 * `openPlainPlacePage` is a const and has to stand above this table, whereas `openTideStation` is
 * a hoisted function and may stand below it.
 */
const pages = byKind<Open>({
  [placeKind.water]: onPage(() => import('./area/WaterAreaPage').then(m => m.WaterAreaPage)),
  [placeKind.spot]: onPage(() => import('./spot/FishingSpotPage').then(m => m.FishingSpotPage)),
  [placeKind.fishingGround]: onPage(() =>
    import('./ground/FishingGroundPage').then(m => m.FishingGroundPage),
  ),
  [placeKind.bridge]: openPlainPlacePage,
  [placeKind.catch]: ({ id }) => push(catchDetailPage, { id }),
  [placeKind.qualityStation]: onPage(() =>
    import('./stations/WaterQualityDetailPage').then(m => m.WaterQualityDetailPage),
  ),
  [placeKind.levelStation]: onPage(() =>
    import('./stations/WaterLevelStationPage').then(m => m.WaterLevelStationPage),
  ),
  [placeKind.tideStation]: openTideStation,
  [placeKind.shop]: onPage(() => import('./place/ShopPage').then(m => m.ShopPage)),
  [placeKind.market]: onPage(() => import('./place/MarketPage').then(m => m.MarketPage)),
  [placeKind.marker]: openPlainPlacePage,
})

/** Opens the page that suits the kind of place; resolves when it has closed. */
export async function openPlacePage(place: MapPlace): Promise<void> {
  // `placeType` can be a number that only the server knows. 999, for example, finds no entry and
  // gets the plain page.
  const open = pages[place.placeType] ?? openPlainPlacePage
  await open(place)
}

/**
 * The id stands in only for an undefined `stationNo`. A blank one is not replaced: it ends in the
 * toast, and no page is pushed.
 */
async function openTideStation({ id, name, stationNo = id }: MapPlace) {
  if (!stationNo.trim()) return showToast('站点信息异常，请稍后重试')
  await push(tideDetailPage, { stationNo, stationName: text(name) })
}
