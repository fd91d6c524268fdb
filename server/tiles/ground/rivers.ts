import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import { LRUCache } from 'lru-cache'
import { riverBanks } from '../../world/geography/riverBanks'
import { type River, rivers } from '../../world/geography/waters'
import { type TileFrame, zoomOf } from '../frame'
import { type Box, type Ring, toRing } from './rings'

const courses = rivers.map(river => {
  const line = toRing(river.line)
  return { river, line, box: boxAround(line) }
})

function boxAround(line: Ring): Box {
  const box = { west: Infinity, north: Infinity, east: -Infinity, south: -Infinity }
  for (let i = 0; i < line.length; i += 2) {
    box.west = Math.min(box.west, line[i]!)
    box.east = Math.max(box.east, line[i]!)
    box.north = Math.min(box.north, line[i + 1]!)
    box.south = Math.max(box.south, line[i + 1]!)
  }
  return box
}

/** Units by which a river's bends and banks may leave the box of its line. */
const aside = 3000
const meet = (a: Box, b: Box) =>
  a.west < b.east + aside && a.east > b.west - aside && a.north < b.south + aside && a.south > b.north - aside

/** Steps of a river's banks that are drawn as one area, so that most of them are out of the question at once. */
const piece = 40

/** Those used last, by the numbers in them: the banks of all rivers would fill a painter's memory. */
const banks = new LRUCache<River, Ring[]>({
  maxSize: 200_000,
  sizeCalculation: areas => areas.reduce((sum, { length }) => sum + length, 1),
  memoMethod: river => riverBanks(river, piece).map(toRing),
})

/** The areas between the banks of rivers that may reach into a box. */
export const banksIn = (box: Box): Ring[] =>
  courses.filter(course => meet(course.box, box)).flatMap(({ river }) => banks.memo(river))

/** Rivers from afar: so thin that their banks are wider as soon as one comes near. */
export function drawRiverLines(pen: SKRSContext2D, frame: TileFrame) {
  const zoom = zoomOf(frame)
  const { origin, width } = frame
  const view = { west: origin.x, north: origin.y, east: origin.x + width, south: origin.y + width }
  pen.strokeStyle = pen.fillStyle
  pen.lineJoin = 'round'
  pen.lineCap = 'round'
  for (const { river, line, box } of courses) {
    if (zoom < 3 + river.rank || !meet(box, view)) continue
    const path = new Path2D()
    for (let i = 0; i < line.length; i += 2) {
      const { x, y } = frame.pixel({ x: line[i]!, y: line[i + 1]! })
      if (i === 0) path.moveTo(x, y)
      else path.lineTo(x, y)
    }
    pen.lineWidth = 1 + 3 / river.rank
    pen.stroke(path)
  }
}

/** How far round the end of its line a wide river's water turns into the sea's, in units. */
const mouths: Record<string, number> = { 长江: 5000, 西江: 4000, 珠江: 4000, 闽江: 4000, 钱塘江: 14_000 }

/** Takes the rivers' colour away where they end in the sea, so that no edge runs across the water. */
export function fadeAtMouths(pen: SKRSContext2D, frame: TileFrame) {
  pen.globalCompositeOperation = 'destination-out'
  for (const { river, line } of courses) {
    const reach = mouths[river.name]
    const end = { x: line.at(-2)!, y: line.at(-1)! }
    if (!reach || !frame.touches(end, reach)) continue
    const { x, y } = frame.pixel(end)
    const fading = pen.createRadialGradient(x, y, (reach * frame.scale) / 3, x, y, reach * frame.scale)
    fading.addColorStop(0, 'black')
    fading.addColorStop(1, 'transparent')
    pen.fillStyle = fading
    pen.fillRect(0, 0, frame.size, frame.size)
  }
  pen.globalCompositeOperation = 'source-over'
}
