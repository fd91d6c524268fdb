import type { Geometry } from 'geojson'
import { convertCoordinates, type Position, type Wgs84 } from '../../src/base/coordinates'
import { simplifyLine } from '../../src/shared/lines'
import { placeKind } from '../../src/shared/placeKind'
import { placeAt } from '../catches/placeAt'
import { tolerance } from '../map/regionFeatures'
import type { Places } from '../places/places'
import { closingTags, hasKnownRule } from '../world/geography/banZones'
import { closestOn, covers } from '../world/geography/outlines'
import { simplifyRing } from '../world/geography/simplifyRing'
import { wholeWaterId } from '../world/geography/waterAt'
import { type Lake, lakes, type River, riverAreas, rivers } from '../world/geography/waters'

/** The whole water, also when one piece of a river was asked for. */
export function findWater(id = 0): Lake | River | undefined {
  const whole = wholeWaterId(id)
  return [...lakes, ...rivers].find(water => water.id === whole && water.name)
}

const linesOf = ({ wholeId }: River) =>
  rivers.filter(river => river.wholeId === wholeId).map(({ line }) => line)

/** By which the app sorts reviews and corrections. */
export const reviewTypeOfWater = (water: Lake | River) => ('line' in water ? 6 : 7)

/** Only of the widest rivers. */
const banksOf = ({ name }: River) =>
  riverAreas.filter(area => area.name === name).flatMap(({ rings }) => rings)

/** Where a visitor finds it: where he is, when that is on the water, else where its shore or the river is nearest. */
export function placeOn(water: Lake | River, visitor?: Position): Wgs84 {
  if (!visitor) return water.center
  const from = convertCoordinates(visitor, 'wgs84')
  const [middle, shores] = 'line' in water ? [linesOf(water), banksOf(water)] : [[], water.rings]
  return covers(shores, from) ? from : closestOn([...middle, ...shores], from)
}

/** As finely as a picture as wide as a phone shows it; in WGS-84. */
export function outlineOf(water: Lake | River): Geometry {
  const lines = 'line' in water ? linesOf(water) : water.rings
  const lngs = lines.flat().map(([lng]) => lng)
  const fine = tolerance(Math.log2(360 / (Math.max(...lngs) - Math.min(...lngs))) + 1)
  if ('line' in water) {
    return { type: 'MultiLineString', coordinates: lines.map(line => simplifyLine(line, fine)) }
  }
  const rings = lines.map(ring => simplifyRing(ring, fine)).filter(ring => ring !== undefined)
  return { type: 'Polygon', coordinates: rings }
}

/** What to say of a water where neither a notice nor anglers tell whether one may fish. */
export function unknownRuleAt(
  places: Places,
  water: Lake | River,
  position: Wgs84,
  day: string,
): string | undefined {
  const isFished = () =>
    places.ofKind(placeKind.spot).some(spot => placeAt(places, spot.position).waterId === water.id)
  return hasKnownRule(position, day) || isFished() ? undefined : '是否可钓以现场告示为准'
}

const kinds = { lake: '湖泊', reservoir: '水库', river: '河流', canal: '运河' }

/** @param position where the visitor finds it; a long river may be closed there and open elsewhere */
export const tagsOf = (water: Lake | River, position: Wgs84, day: string) => [
  ...closingTags(position, day),
  kinds[water.kind],
]
