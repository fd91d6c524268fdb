import { page } from '../navigation/page'

/** Opened with `{ place }`, or without one for where the user is. */
export const fishingIndexPage = page(() =>
  import('./activity/FishingIndexPage').then(file => file.FishingIndexPage),
)
