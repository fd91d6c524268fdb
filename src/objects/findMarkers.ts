import { latestFirst, type MapObject } from './mapObject'
import { liveObjects } from './mapObjectStore'
import { markerAddress } from './markers/markerAddress'

/** Own markers that speak of this: first those that are called so, then those that mention it; the latest first. */
export function findMarkers(words: string): MapObject[] {
  const wanted = words.trim().toLowerCase()
  if (wanted === '') return []
  const speaks = (text = '') => text.toLowerCase().includes(wanted)
  const named: MapObject[] = []
  const mentioned: MapObject[] = []
  for (const object of liveObjects()) {
    if (object.objectType !== 'marker') continue
    if (speaks(object.title)) named.push(object)
    else if (speaks(object.description) || speaks(markerAddress(object))) mentioned.push(object)
  }
  return [...named.sort(latestFirst), ...mentioned.sort(latestFirst)]
}
