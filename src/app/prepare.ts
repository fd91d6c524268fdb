import { pause } from '../common/pause'
import { preloadHomeMap } from '../home/pages'
import { baseMaps } from '../map/BaseMaps'
import { pageStack } from '../navigation/stack'
import { initOutsideSdks } from './outsideSdks'

/** How long a start waits for scripts and the server's maps; later the pages ask again by themselves. */
const patience = 5000

/** What follows the agreement at each start. */
export async function prepare(settlingTime = 0) {
  const mainScreen = pageStack.preload('/main')
  preloadHomeMap()
  const refreshed = baseMaps.refresh()
  await initOutsideSdks()
  if (settlingTime > 0) await pause(settlingTime)
  // Only a phone without any map has to wait for the list of maps.
  const needed = Promise.allSettled([mainScreen, !baseMaps.base && refreshed])
  await Promise.race([needed, pause(patience)])
}
