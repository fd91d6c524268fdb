import { showToast } from '../common/popups/toast'
import { page } from '../navigation/page'
import { push } from '../navigation/stack'

/** Opened with `{ place }`, or without one for where the user is. */
export const fishingIndexPage = page(() =>
  import('./activity/FishingIndexPage').then(file => file.FishingIndexPage),
)

/** All species, and a way to find one. */
export const fishEncyclopediaPage = page(() =>
  import('./encyclopedia/FishEncyclopediaPage').then(file => file.FishEncyclopediaPage),
)

/** One species; opened with its `{ fishId }`. */
export const fishDictionaryPage = page(() =>
  import('./dictionary/FishDictionaryPage').then(file => file.FishDictionaryPage),
)

/** Names the fish on a photo, fresh or from the album. */
export const fishIdentifyCameraPage = page(() =>
  import('./identify/FishIdentifyCameraPage').then(file => file.FishIdentifyCameraPage),
)

/** The species that a photo may show. */
export const fishIdentifyResultPage = page(() =>
  import('./identify/FishIdentifyResultPage').then(file => file.FishIdentifyResultPage),
)

/** Which species the user has caught, and which he still misses. */
export const fishCollectionBookPage = page(() =>
  import('./collection/FishCollectionBookPage').then(file => file.FishCollectionBookPage),
)

/** For callers that may lack the id, as not every answer brings it. */
export function openFishDictionaryPage(fishId = '') {
  const id = fishId.trim()
  if (id) void push(fishDictionaryPage, { fishId: id })
  else showToast('暂无鱼种详情')
}
