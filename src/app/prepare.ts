import { pause } from '../common/pause'
import { preloadHomeMap } from '../home/pages'
import { baseMaps } from '../map/BaseMaps'
import { pageStack } from '../navigation/stack'
import { initOutsideSdks } from './outsideSdks'

/** Milliseconds that a start waits for all of it: the pages ask again by themselves, and the kits may come later. */
const patience = 5000

/** What each start needs before the main screen, once the user has agreed to the terms. */
export async function prepare(settlingTime = 0) {
  const mainScreen = pageStack.preload('/main')
  preloadHomeMap()
  const refreshed = baseMaps.refresh()
  const kits = initOutsideSdks().then(() => pause(settlingTime))
  // Only a phone without any map has to wait for the list of maps.
  const needed = Promise.allSettled([kits, mainScreen, !baseMaps.base && refreshed])
  await Promise.race([needed, pause(patience)])
}
