import { preloadPages } from '../../navigation/page'
import { keepAppFiles } from '../../platform/appFiles'

/** Fetches, while nobody waits, what the user needs on the water: all pages, and the species for his catches. */
export async function prepareForNoNetwork(signal: AbortSignal) {
  await preloadPages(signal)
  await keepAppFiles()
  const { fetchFishDictionary } = await import('../../fish/api')
  // Without an answer the phone keeps what it has.
  await fetchFishDictionary(signal).catch(() => undefined)
}
