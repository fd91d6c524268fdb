import { placeKind } from '../../../src/shared/placeKind'
import { type Lake, lakes, type River, rivers, showsFrom } from '../../world/geography/waters'
import { placeRows } from '../../world/places/placeRows'
import { tideStations } from '../../world/tides/tideStations'
import { toPlane, world } from '../frame'
import { labels } from './labelList'
import { type Box, Room } from './Room'
import { lengthOf } from './textLength'

/** What the app lays over the map for its users: a pin and its name, or from afar a dot. */
interface Sign {
  name: string
  x: number
  y: number
  /** The pin stands on its place instead of round it. */
  upright?: boolean
}

const signAt = ({ name, lng, lat, ...more }: { name: string; lng: number; lat: number } & Partial<Sign>) => ({
  ...more,
  ...toPlane(lng, lat),
  name,
})

const waters = [...rivers, ...lakes].filter(({ name }) => name)
const signOfWater = ({ name, center }: Lake | River): Sign => signAt({ name, ...center })

const upright = [placeKind.spot, placeKind.fishingGround] as number[]
const places: Sign[] = [
  ...Object.entries(placeRows).flatMap(([kind, rows]) =>
    rows.map(([name, lng, lat]) => signAt({ name, lng, lat, upright: upright.includes(Number(kind)) })),
  ),
  ...tideStations.map(({ name, position }) => signAt({ name, ...position })),
]

/** Where the app's signs lie on the map, in its pixels of the whole world at this zoom of tiles. */
export function roomOfSigns(zoom: number): Room {
  const perUnit = (256 * 2 ** zoom) / world
  const signs = new Room()
  const room = new Room()
  for (const sign of signsOn(zoom)) {
    const at = (scale: number) => (box: Box) => placed(box, sign.x * perUnit, sign.y * perUnit, scale)
    const boxes = namesShowOn(zoom) ? boxesOf(sign) : undefined
    // Where two pins would overlap, the app draws the later one as a dot.
    const hasPin = boxes && signs.claim([at(1)(boxes.pin)])
    // A name is left out in the same way, but only while the other sign is in view: so both keep their room here.
    if (hasPin) signs.claim([at(1)(boxes.name)])
    for (const box of hasPin ? Object.values(boxes) : [dot]) room.add(at(shrinking)(box))
  }
  return room
}

/** Signs keep their size while tiles are shown up to so much smaller than they were drawn. */
const shrinking = 1.2

const placed = ([left, top, right, bottom]: Box, x: number, y: number, scale: number): Box => [
  x + left * scale,
  y + top * scale,
  x + right * scale,
  y + bottom * scale,
]

const watersWithSigns = new Map<number, Set<Lake | River>>()

/** From afar only great waters have a sign, and only as long as no great city's name loses half of its room. */
function signedWaters(zoom: number): Set<Lake | River> {
  const known = watersWithSigns.get(zoom)
  if (known) return known
  const perUnit = (256 * 2 ** zoom) / world
  const signs = new Room()
  const cities = greatCities
    .filter(({ from }) => zoom >= from)
    .map(({ text, x, y }) =>
      placed([-lengthOf(text) * 7, -7, lengthOf(text) * 7, 7], x * perUnit, y * perUnit, 1),
    )
  const fits = (water: Lake | River) => {
    const sign = signOfWater(water)
    const boxes = Object.values(boxesOf(sign)).map(box => placed(box, sign.x * perUnit, sign.y * perUnit, 1))
    const room = new Room()
    for (const box of boxes) room.add(box)
    const isHidden = (city: Box) => {
      const added = room.takenOf(city)
      return added > 0 && added + signs.takenOf(city) > ((city[2] - city[0]) * (city[3] - city[1])) / 2
    }
    if (cities.some(isHidden)) return false
    for (const box of boxes) signs.add(box)
    return true
  }
  // Tiles are a zoom ahead of the map that shows them.
  const isWhole = (water: Lake | River) => !('line' in water) || water.id === water.wholeId
  const signed = new Set(waters.filter(water => isWhole(water) && showsFrom(zoom - 1, water)).filter(fits))
  watersWithSigns.set(zoom, signed)
  return signed
}

const greatCities = labels.filter(({ look }) => look === 'capital')

/**
 * Whether a water has a sign on a map of this zoom, whose tiles are one zoom ahead or, before the next ones come, two.
 */
export const hasSign = (water: Lake | River, zoom: number) =>
  zoom >= 7 || [zoom + 1, zoom + 2].every(ahead => signedWaters(ahead).has(water))

/** At the zooms between them the app draws places as dots. */
export const namesShowOn = (zoom: number) => zoom <= 7 || zoom >= 12

const signsOn = (zoom: number): Sign[] =>
  zoom <= 7
    ? [...signedWaters(zoom)].filter(water => !('areaKm2' in water && water.areaKm2 < 50)).map(signOfWater)
    : [...places, ...waters.map(signOfWater)]

const dot: Box = [-7, -7, 7, 7]
const textSize = 12
/** In letters; longer names are broken. */
const longestLine = 8

/** Round the place: of the pin, and of the name below it. */
function boxesOf({ name, upright }: Sign): { pin: Box; name: Box } {
  const [top, bottom] = upright ? [-30, 2] : [-15, 17]
  const length = lengthOf(name)
  const lines = Math.ceil(length / longestLine)
  const aside = (length / lines / 2) * textSize
  return {
    pin: [-15, top, 15, bottom],
    name: [-aside, bottom, aside, bottom + lines * textSize * 1.2],
  }
}
