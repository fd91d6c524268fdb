/*
 * Builds what the overlay tests need: a signed-in session, the chosen layers switched on, and a
 * renderer whose content goes to a fake engine that tests can read.
 */
import type { Feature } from 'geojson'
import { gcj02 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import { readLayerCategories } from '../../map/dataLayers/layerCategory'
import { FakeEngine } from '../../map/FakeEngine.testing'
import { followContent } from '../../map/followContent'
import { MapRenderer } from '../../map/MapRenderer'
import { type HomeMap, MapSelection } from '../../map/mapOverlay'
import { openPreferences } from '../../store/preferences'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'

/** For tests: a map without a screen, and somebody who has signed in and switched on these layers. */
export async function openTestMap(shownLayers: number[]) {
  // Memory takes the place of the device's stores, and does so before the login is saved.
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  await session.saveLoginResult({ token: 'token', id: '1' })
  dataLayers.categories = readLayerCategories(shownLayers.map(id => ({ id, name: '图层', show: 1 })))!
  const start = { center: gcj02(24.45, 118.08), zoom: 13 }
  const life = new PageLife()
  const map = new MapRenderer(life, { tiles: () => ({}), layers: () => [] }, start)
  const engine = new FakeEngine()
  followContent(map, engine.asEngine)
  // The cast hides that only these three members exist; an overlay that reads another one finds it
  // undefined.
  const home = { life, map, selection: new MapSelection() } as HomeMap
  // Read anew at each call. A source that is unknown gives an empty list, so a misspelt name looks
  // like nothing drawn.
  const drawn = (source: string): Feature[] => engine.sources.get(source)?.data?.features ?? []
  return { home, drawn }
}
