import { latestFirst } from '../store/syncMeta'
import type { MapObject } from './mapObject'
import { liveObjects } from './mapObjectStore'
import { markerAddress } from './markers/markerAddress'
import { readOnce } from './storedStyle'

/** What a marker can be found by. */
const wordsOf = readOnce((marker: MapObject) => ({
  name: marker.title.toLowerCase(),
  others: `${marker.description}\n${markerAddress(marker) ?? ''}`.toLowerCase(),
}))

/** Own markers that speak of this: first those that are called so, then those that mention it; the latest first. */
export function findMarkers(words: string): MapObject[] {
  const wanted = words.trim().toLowerCase()
  if (wanted === '') return []
  const named: MapObject[] = []
  const mentioned: MapObject[] = []
  for (const object of liveObjects()) {
    if (object.objectType !== 'marker') continue
    const { name, others } = wordsOf(object)
    if (name.includes(wanted)) named.push(object)
    else if (others.includes(wanted)) mentioned.push(object)
  }
  return [...named.sort(latestFirst), ...mentioned.sort(latestFirst)]
}
