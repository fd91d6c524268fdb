import { placeKind } from '../../../src/shared/placeKind'
import { lakes, rivers } from '../../world/geography/waters'
import { placeRows } from '../../world/places/placeRows'
import { tideStations } from '../../world/tides/tideStations'
import { toPlane, world } from '../frame'
import { type Box, Room } from './Room'
import { lengthOf } from './textLength'

/** From this zoom of tiles on the app writes the names of places and waters over them. */
const namesShowFrom = 12
export const appWritesNames = (zoom: number) => zoom >= namesShowFrom

const upright = [placeKind.spot, placeKind.fishingGround] as number[]

/** Places and waters that the app shows to its users. */
const signs = [
  ...Object.entries(placeRows).flatMap(([kind, rows]) =>
    rows.map(([name, lng, lat]) => ({
      name,
      ...toPlane(lng, lat),
      isUpright: upright.includes(Number(kind)),
    })),
  ),
  ...[
    ...tideStations.map(({ name, position }) => ({ name, center: position })),
    ...[...rivers, ...lakes].filter(({ name }) => name),
  ].map(({ name, center }) => ({ name, ...toPlane(center.lng, center.lat), isUpright: false })),
]

/** Where their pins and names lie on the map, in its pixels of the whole world at this zoom. */
export function roomOfSigns(zoom: number): Room {
  const perUnit = (256 * 2 ** zoom) / world
  const room = new Room()
  for (const { name, x, y, isUpright } of signs)
    for (const [left, top, right, bottom] of boxesOf(name, isUpright))
      room.add([x * perUnit + left, y * perUnit + top, x * perUnit + right, y * perUnit + bottom])
  return room
}

const textSize = 12
/** In letters; longer names are broken. */
const longestLine = 8

/** Of the pin, which stands on its place or lies round it, and of the name below it. */
function boxesOf(name: string, isUpright: boolean): Box[] {
  const [top, bottom] = isUpright ? [-30, 2] : [-15, 17]
  const length = lengthOf(name)
  const lines = Math.ceil(length / longestLine)
  const aside = (length / lines / 2) * textSize
  return [
    [-15, top, 15, bottom],
    [-aside, bottom, aside, bottom + lines * textSize * 1.2],
  ]
}
