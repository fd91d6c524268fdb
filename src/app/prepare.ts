import { preloadHomeMap } from '../home/pages'
import { baseMaps } from '../map/BaseMaps'
import { initOutsideSdks } from './outsideSdks'

/** How long a start waits for the server's maps; later the map asks again by itself. */
const patience = 5000

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds))

/** What follows the agreement at each start. */
export async function prepare(settlingTime = 0) {
  preloadHomeMap()
  const refreshed = baseMaps.refresh()
  await initOutsideSdks()
  if (settlingTime > 0) await pause(settlingTime)
  // Only a phone without any map has to wait for the list of maps.
  if (!baseMaps.base) await Promise.race([refreshed, pause(patience)])
}
