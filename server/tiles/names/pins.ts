import { lakes } from '../../world/geography/waters'
import { placeRows } from '../../world/places/placeRows'
import { toPlane, world } from '../frame'
import { Room } from './Room'

const places = [
  ...Object.values(placeRows)
    .flat()
    .map(([, lng, lat]) => [lng, lat]),
  ...lakes.filter(({ name }) => name).map(({ center }) => [center.lng, center.lat]),
].map(([lng, lat]) => toPlane(lng!, lat!))

/** From this zoom of tiles on pins are large and have their names below. */
const near = 12

/** Where the app's own pins lie on the map, in the app's pixels of the whole world. */
export function roomOfPins(zoom: number): Room {
  const perUnit = (256 * 2 ** zoom) / world
  const [aside, above, below] = zoom < near ? [8, 18, 0] : [20, 32, 26]
  const room = new Room()
  for (const { x, y } of places) {
    const [px, py] = [x * perUnit, y * perUnit]
    room.add([px - aside, py - above, px + aside, py + below])
  }
  return room
}
