import type { Wgs84 } from '../../../src/base/coordinates'
import { toPlane, world } from '../frame'
import { hasIcon } from './icons'
import { type Placed, placedNames } from './placedNames'

/** The app's pixels by which a finger may miss a name. */
const reach = 6

const known = new Map<string, Placed[]>()

function namesOf(zoom: number, underApp: boolean): Placed[] {
  const key = `${zoom} ${underApp}`
  const names = known.get(key) ?? placedNames(zoom, underApp).names.filter(isDestination)
  known.set(key, names)
  return names
}

/** Beaches, harbours, hills and their like; who taps a town means the map. */
const isDestination = ({ look }: Placed) => hasIcon(look) || look === 'island' || look === 'water'

/** The name that a tile of this zoom shows at a place, with its icon. */
export function nameAt(place: Wgs84, zoom: number, underApp: boolean): string | undefined {
  const perUnit = (256 * 2 ** zoom) / world
  const point = toPlane(place.lng, place.lat)
  const [x, y] = [point.x * perUnit, point.y * perUnit]
  return namesOf(zoom, underApp).find(({ look, left, top, width, height, ...mark }) => {
    const upper = hasIcon(look) ? mark.y * perUnit - 8 : top
    return x > left - reach && x < left + width + reach && y > upper - reach && y < top + height + reach
  })?.text
}
