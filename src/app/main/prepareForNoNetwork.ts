import { when } from 'mobx'
import type { PageLife } from '../../common/PageLife'
import { pause } from '../../common/pause'
import { helpArticles } from '../../community/pages'
import { resolvePlace } from '../../location/resolvePlace'
import { homeMap } from '../../map/homeMap'
import { preloadPages } from '../../navigation/page'
import { whenNetworkReturns } from '../../net/networkReturn'
import { keepAppFiles } from '../../platform/appFiles'

/** Milliseconds that all this waits for the map's first picture. */
const patience = 20_000

/** Milliseconds before the pages are loaded, which could hold up the user's first moves of the map. */
const firstLook = 3000

/**
 * Fetches, while nobody waits, what the user needs on the water: the app, the species for his catches, the weather,
 * what there is without a network, and all pages. What a lost network left out follows when it is back.
 */
export function prepareForNoNetwork(life: PageLife) {
  const { signal } = life
  const looked = pause(firstLook)
  let last: Promise<unknown> = when(() => homeMap.drawn, { timeout: patience, signal }).catch(() => undefined)
  const prepare = async () => {
    if (signal.aborted) return
    await Promise.allSettled([keepAppFiles(), keepSpecies(signal), keepWeather(signal), keepHelp(signal)])
    await looked
    await preloadPages(signal)
  }
  const goOn = () => {
    last = last.then(prepare)
  }
  goOn()
  life.onEnd(whenNetworkReturns(goOn))
}

async function keepSpecies(signal: AbortSignal) {
  const { fetchFishDictionary } = await import('../../fish/api')
  await fetchFishDictionary(signal)
}

async function keepWeather(signal: AbortSignal) {
  const { fetchWeather } = await import('../../weather/api')
  await fetchWeather({ position: resolvePlace()?.position }, signal)
}

async function keepHelp(signal: AbortSignal) {
  const { fetchArticle } = await import('../../community/api')
  await fetchArticle(helpArticles.questions, signal)
}
