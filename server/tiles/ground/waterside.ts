import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import { ferries } from '../../world/geography/farNames'
import { landmarks } from '../../world/geography/landmarks'
import { type Point, type TileFrame, toPlane } from '../frame'
import { chance } from '../noise'
import { landOn } from './land'
import type { NearLand } from './nearLand'

const ofKind = (...kinds: string[]) =>
  landmarks
    .filter(({ kind }) => kinds.includes(kind))
    .map(({ position }) => toPlane(position.lng, position.lat))

const beaches = ofKind('beach')
const harbours = ofKind('harbour')

/** Units along the shore that a beach reaches to both sides. */
const beachReach = 520

/** Sand along the shore; to be drawn while only the land takes colour. */
export function drawBeaches(pen: SKRSContext2D, frame: TileFrame) {
  for (const beach of beaches) {
    if (!frame.touches(beach, beachReach)) continue
    const { x, y } = frame.pixel(beach)
    pen.save()
    pen.beginPath()
    pen.arc(x, y, beachReach * frame.scale, 0, 7)
    pen.clip()
    pen.lineJoin = 'round'
    for (const [width, colour] of [
      [84, 'rgba(205, 190, 150, 0.55)'],
      [58, '#dccfa9'],
      [14, '#c3b48d'],
    ] as const) {
      pen.strokeStyle = colour
      landOn(frame).stroke(pen, frame, width * frame.scale)
    }
    pen.restore()
  }
}

/** Where the waves break: two broken lines of foam. */
export function drawSurf(pen: SKRSContext2D, frame: TileFrame) {
  pen.lineJoin = 'round'
  for (const [width, gap, strength] of [
    [3, 23, 0.42],
    [6, 61, 0.1],
  ] as const) {
    pen.strokeStyle = `rgba(238, 244, 240, ${strength})`
    // In units, since the shore is drawn in them.
    pen.setLineDash([gap * 2.2, gap, gap * 0.8, gap * 0.4])
    landOn(frame).stroke(pen, frame, width * frame.scale)
  }
  pen.setLineDash([])
}

/** Boats at rest round the harbours, and the ferries on their way. */
export function drawBoats(pen: SKRSContext2D, frame: TileFrame, land: NearLand) {
  const hulls = new Path2D()
  const decks = new Path2D()
  for (const [i, harbour] of harbours.entries()) {
    if (!frame.touches(harbour, 700)) continue
    for (let j = 0; j < 46; j++) {
      const angle = chance(i, j, 101) * 7
      const away = 60 + 560 * chance(i, j, 102)
      const at = { x: harbour.x + away * Math.cos(angle), y: harbour.y + away * Math.sin(angle) }
      // Deep enough all around, so that no boat lies on a quay.
      if (land.isNearDry(at.x, at.y)) continue
      boat(frame, hulls, decks, at, 0.5 + 0.5 * chance(i, 0, 103), 11 + 16 * chance(i, j, 104) ** 2)
    }
  }
  for (const [i, way] of ferries.entries()) {
    const stops = way.map(([lng, lat]) => toPlane(lng, lat))
    for (let j = 1; j < stops.length; j++) {
      const [a, b] = [stops[j - 1]!, stops[j]!]
      const t = chance(i, j, 105)
      const at = { x: a.x + (b.x - a.x) * t, y: a.y + (b.y - a.y) * t }
      const heading = Math.atan2(b.y - a.y, b.x - a.x)
      const wakeEnd = beside(at, heading, -wakeLength, 0)
      const isOnWater = [at, wakeEnd].every(({ x, y }) => !land.isNearDry(x, y))
      if (!frame.touches(at, wakeLength) || !isOnWater) continue
      drawWake(pen, frame, at, heading)
      boat(frame, hulls, decks, at, heading, 30)
    }
  }
  pen.fillStyle = '#e9ecea'
  pen.fill(hulls)
  pen.fillStyle = '#5f8096'
  pen.fill(decks)
}

/** `length` in metres; the bow points where it heads. */
function boat(frame: TileFrame, hull: Path2D, deck: Path2D, at: Point, heading: number, length: number) {
  const shape = [
    [-0.5, -0.14],
    [0.2, -0.15],
    [0.5, 0],
    [0.2, 0.15],
    [-0.5, 0.14],
  ] as const
  shape.forEach(([along, aside], i) => {
    const { x, y } = frame.pixel(beside(at, heading, along * length, aside * length))
    if (i === 0) hull.moveTo(x, y)
    else hull.lineTo(x, y)
  })
  hull.closePath()
  const middle = frame.pixel(beside(at, heading, -0.12 * length, 0))
  const size = length * 0.2 * frame.scale
  deck.rect(middle.x - size / 2, middle.y - size / 2, size, size)
}

/** Units behind the middle of a ferry. */
const wakeLength = 120

function drawWake(pen: SKRSContext2D, frame: TileFrame, at: Point, heading: number) {
  const stern = frame.pixel(beside(at, heading, -12, 0))
  const [left, right] = [-1, 1].map(side => frame.pixel(beside(at, heading, -wakeLength, side * 7))) as [
    Point,
    Point,
  ]
  const end = frame.pixel(beside(at, heading, -wakeLength, 0))
  const foam = pen.createLinearGradient(stern.x, stern.y, end.x, end.y)
  foam.addColorStop(0, 'rgba(236, 243, 240, 0.75)')
  foam.addColorStop(1, 'rgba(236, 243, 240, 0)')
  pen.fillStyle = foam
  pen.beginPath()
  pen.moveTo(stern.x, stern.y)
  pen.lineTo(left.x, left.y)
  pen.lineTo(right.x, right.y)
  pen.fill()
}

const beside = ({ x, y }: Point, heading: number, along: number, aside: number): Point => ({
  x: x + along * Math.cos(heading) - aside * Math.sin(heading),
  y: y + along * Math.sin(heading) + aside * Math.cos(heading),
})
