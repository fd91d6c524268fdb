import { page } from '../navigation/page'
import type { MapPlace } from './place'

export const indicatorHistoryPage = page(() =>
  import('./stations/IndicatorHistoryPage').then(m => m.IndicatorHistoryPage),
)

/** Closes with true when a correction has gone out. */
export const placeFeedbackPage = page(() =>
  import('./correction/PlaceFeedbackPage').then(m => m.PlaceFeedbackPage),
).returns<boolean>()

/** "我的收藏"; with `picking` it closes with the chosen place instead of opening its page. */
export const favouritesPage = page(() =>
  import('./favourites/FavouritesPage').then(m => m.FavouritesPage),
).returns<MapPlace>()

/** All reviews of a place of any kind. */
export const userReviewsPage = page(() => import('./reviews/UserReviewsPage').then(m => m.UserReviewsPage))

/** Opened by `writeReview`. Gives true when a review was written. */
export const reviewComposerPage = page(() =>
  import('./reviews/ReviewComposerPage').then(m => m.ReviewComposerPage),
).returns<boolean>()
