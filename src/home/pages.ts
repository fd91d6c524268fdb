/*
 * Names the home map's pages, whose code arrives by dynamic import once a page is loaded.
 */
import { loadEngine } from '../map/loadEngine'
import { page } from '../navigation/page'
import type { MapSearchResult } from './search/searchResult'

export const mapSearchPage = page(() =>
  import('./search/MapSearchPage').then(m => m.MapSearchPage),
).returns<MapSearchResult>()
export const layersPanelPage = page(() => import('./layers/LayersPanelPage').then(m => m.LayersPanelPage))
export const mapSourceEditorPage = page(() =>
  import('./layers/MapSourceEditorPage').then(m => m.MapSourceEditorPage),
)
export const homeMapPage = page(() => import('./HomeMapPage').then(m => m.HomeMapPage))

/** Fetches what the first screen needs while the opening picture still shows. */
export function preloadHomeMap() {
  // Both loads have begun before the loop runs; a failure of either must not end as an unhandled
  // rejection.
  for (const load of [loadEngine(), homeMapPage.load()]) load.catch(() => undefined)
}
