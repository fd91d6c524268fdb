import { preloadPages } from '../../navigation/page'
import { keepAppFiles } from '../../platform/appFiles'

/** Fetches, while nobody waits, what the user needs on the water: the species for his catches, and all pages. */
export async function prepareForNoNetwork(signal: AbortSignal) {
  await keepSpecies(signal).catch(() => undefined)
  await preloadPages(signal)
  await keepAppFiles()
}

/** Without an answer the phone keeps what it has. */
async function keepSpecies(signal: AbortSignal) {
  const { fetchFishDictionary } = await import('../../fish/api')
  await fetchFishDictionary(signal)
}
