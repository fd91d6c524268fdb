import { page } from '../navigation/page'
import type { MapPlace } from './place'

export const plainPlacePage = page(() => import('./place/PlainPlacePage').then(m => m.PlainPlacePage))

export const shopPage = page(() => import('./place/ShopPage').then(m => m.ShopPage))

export const marketPage = page(() => import('./place/MarketPage').then(m => m.MarketPage))

export const fishingSpotPage = page(() => import('./spot/FishingSpotPage').then(m => m.FishingSpotPage))

export const waterQualityPage = page(() =>
  import('./stations/WaterQualityDetailPage').then(m => m.WaterQualityDetailPage),
)
export const indicatorHistoryPage = page(() =>
  import('./stations/IndicatorHistoryPage').then(m => m.IndicatorHistoryPage),
)
export const waterLevelStationPage = page(() =>
  import('./stations/WaterLevelStationPage').then(m => m.WaterLevelStationPage),
)
/** Of a lake or river. */
export const waterAreaPage = page(() => import('./area/WaterAreaPage').then(m => m.WaterAreaPage))

/** Closes with true when a correction has gone out. */
export const placeFeedbackPage = page(() =>
  import('./correction/PlaceFeedbackPage').then(m => m.PlaceFeedbackPage),
).returns<boolean>()

/** "我的收藏"; with `picking` it closes with the chosen place instead of opening its page. */
export const favouritesPage = page(() =>
  import('./favourites/FavouritesPage').then(m => m.FavouritesPage),
).returns<MapPlace>()

export const fishingGroundPage = page(() =>
  import('./ground/FishingGroundPage').then(m => m.FishingGroundPage),
)

/** All reviews of a place of any kind. */
export const userReviewsPage = page(() => import('./reviews/UserReviewsPage').then(m => m.UserReviewsPage))

/** Opened by `writeReview`. Gives true when a review was written. */
export const reviewComposerPage = page(() =>
  import('./reviews/ReviewComposerPage').then(m => m.ReviewComposerPage),
).returns<boolean>()
