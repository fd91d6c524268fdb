import { when } from 'mobx'
import { pause } from '../../common/pause'
import { homeMap } from '../../map/homeMap'
import type { PageLife } from '../../navigation/PageLife'
import { preloadPages } from '../../navigation/page'
import { whenNetworkReturns } from '../../net/networkReturn'
import { keepAppFiles } from '../../platform/appFiles'

/** How long the map's first picture has the network for itself. */
const patience = 20_000

/** Pages are read into memory when the user's first look at the map is over. */
const firstLook = 3000

/**
 * Fetches, while nobody waits, what the user needs on the water: the app, the species for his catches, and all pages.
 * What a lost network left out follows when it is back.
 */
export function prepareForNoNetwork(life: PageLife) {
  const { signal } = life
  const looked = pause(firstLook)
  let last: Promise<unknown> = when(() => homeMap.drawn, { timeout: patience, signal }).catch(() => undefined)
  const prepare = async () => {
    if (signal.aborted) return
    await Promise.all([keepAppFiles(), keepSpecies(signal).catch(() => undefined)])
    await looked
    await preloadPages(signal)
  }
  const goOn = () => {
    last = last.then(prepare)
  }
  goOn()
  life.onEnd(whenNetworkReturns(goOn))
}

/** Without an answer the phone keeps what it has. */
async function keepSpecies(signal: AbortSignal) {
  const { fetchFishDictionary } = await import('../../fish/api')
  await fetchFishDictionary(signal)
}
