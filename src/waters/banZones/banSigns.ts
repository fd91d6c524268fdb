import type { Feature } from 'geojson'
import { type BanZoneFeature, ringsOf } from '../../banZones/banZone'
import { convertBox } from '../../base/coordinates'
import type { MapRegion } from '../../map/mapReports'
import { roomiestPlace } from './roomiestPlace'

/** Pixels from a sign's middle to its edge: it never reaches out of its water, where towns have their names. */
const reach = 8
/** Pixels at both sides of the map that its buttons cover. */
const buttons = 60

/** One sign for each closed water, in the middle of what the map shows of it. */
export function banSigns(zones: readonly BanZoneFeature[], { box, zoom }: MapRegion): Feature[] {
  const { west, south, east, north } = convertBox(box, 'wgs84')
  const shrink = Math.cos((north * Math.PI) / 180)
  const pixel = (360 * shrink) / (512 * 2 ** zoom)
  const view = { west: west * shrink + buttons * pixel, south, east: east * shrink - buttons * pixel, north }
  // A long river comes in pieces.
  return [...new Set(zones.map(({ properties }) => properties.name))].flatMap(name => {
    const pieces = zones.filter(({ properties }) => properties.name === name)
    const shores = pieces.flatMap(ringsOf).map(ring => ring.map(([x = 0, y = 0]) => [x * shrink, y] as const))
    const { at, room } = roomiestPlace(shores, view)
    if (room < reach * pixel) return []
    const geometry = { type: 'Point' as const, coordinates: [at[0] / shrink, at[1]] }
    return [{ type: 'Feature', geometry, properties: pieces[0]!.properties }]
  })
}
