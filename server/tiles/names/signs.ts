import { placeKind } from '../../../src/common/placeKind'
import { lakes, rivers } from '../../world/geography/waters'
import { samplePlaces } from '../../world/places/samplePlaces'
import { tideStations } from '../../world/tides/tideStations'
import { toPlane, world } from '../frame'
import { type Box, Room } from './Room'
import { lengthOf } from './textLength'

/** What the app lays over the map for its users: a pin and its name, or from afar a dot. */
interface Sign {
  name: string
  x: number
  y: number
  /** The pin stands on its place instead of round it. */
  upright?: boolean
  /** Square kilometres of a lake. */
  area?: number
}

const signAt = ({ name, lng, lat, ...more }: { name: string; lng: number; lat: number } & Partial<Sign>) => ({
  ...more,
  ...toPlane(lng, lat),
  name,
})

const waters: Sign[] = [
  ...rivers.map(({ name, center }) => signAt({ name, ...center })),
  ...lakes.map(({ name, center, areaKm2 }) => signAt({ name, ...center, area: areaKm2 })),
].filter(({ name }) => name)

const upright = [placeKind.spot, placeKind.fishingGround] as number[]
const places: Sign[] = [
  ...samplePlaces.map(({ name, kind, position }) =>
    signAt({ name, ...position, upright: upright.includes(kind) }),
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
    const boxes = namesShowOn(zoom) ? boxesOf(sign) : [dot]
    // Of two signs that would meet the app makes the latter a dot.
    const shown = signs.claim(boxes.map(at(1))) ? boxes : [dot]
    for (const box of shown.map(at(shrinking))) room.add(box)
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

/** Between the two there are mere dots. */
export const namesShowOn = (zoom: number) => zoom <= 7 || zoom >= 12

/** From afar only great waters have a sign. */
const signsOn = (zoom: number) =>
  zoom <= 7 ? waters.filter(({ area = 50 }) => area >= 50) : [...places, ...waters]

const dot: Box = [-7, -7, 7, 7]
const textSize = 12
/** In letters; longer names are broken. */
const longestLine = 8

/** Round the place: of the pin, and of the name below it. */
function boxesOf({ name, upright }: Sign): Box[] {
  const [top, bottom] = upright ? [-30, 2] : [-15, 17]
  const length = lengthOf(name)
  const lines = Math.ceil(length / longestLine)
  const aside = (length / lines / 2) * textSize
  return [
    [-15, top, 15, bottom],
    [-aside, bottom, aside, bottom + lines * textSize * 1.2],
  ]
}
