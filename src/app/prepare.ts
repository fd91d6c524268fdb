import { pause } from '../common/pause'
import { preloadHomeMap } from '../home/pages'
import { baseMaps } from '../map/BaseMaps'
import { pageStack } from '../navigation/stack'
import { initOutsideSdks } from './outsideSdks'

/** Milliseconds that a start waits for scripts and the server's maps; the pages ask again by themselves. */
const patience = 5000

/** What each start needs before the main screen, once the user has agreed to the terms. */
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
