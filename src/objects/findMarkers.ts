import { currentLocation } from '../location/currentLocation'
import { haversineMeters } from '../shared/distance'
import { latestFirst } from '../store/syncMeta'
import type { MapObject } from './mapObject'
import { mapObjects } from './mapObjectStore'
import { markerAddress } from './markers/markerAddress'
import { positionOf } from './markers/markerFeature'
import { readOnce } from './storedStyle'

/** What a marker can be found by. */
const wordsOf = readOnce((marker: MapObject) => ({
  name: marker.title.toLowerCase(),
  others: `${marker.description}\n${markerAddress(marker) ?? ''}`.toLowerCase(),
}))

/** The user's own markers with these words: first those that have them in their name, then all others. */
export function findMarkers(words: string): MapObject[] {
  const wanted = words.trim().toLowerCase()
  if (wanted === '') return []
  const named: MapObject[] = []
  const mentioned: MapObject[] = []
  for (const object of mapObjects.live) {
    if (object.objectType !== 'marker') continue
    const { name, others } = wordsOf(object)
    if (name.includes(wanted)) named.push(object)
    else if (others.includes(wanted)) mentioned.push(object)
  }
  return [...inOrder(named), ...inOrder(mentioned)]
}

/** The nearest first, or the latest while nobody knows exactly where the user is. */
function inOrder(markers: MapObject[]): MapObject[] {
  const user = currentLocation.exactPosition
  if (!user) return markers.sort(latestFirst)
  return markers
    .map(marker => ({ marker, metres: haversineMeters(user, positionOf(marker)) }))
    .sort((a, b) => a.metres - b.metres)
    .map(({ marker }) => marker)
}
