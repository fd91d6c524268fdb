/*
 * Draws an airfield onto tiles and tells whether a point lies on it. Everything is measured from
 * the runway: `at` turns distances along and beside it into points of the plane, from which the
 * areas are built once on loading, and `isAirfield` goes the other way, from a point to the two
 * distances. `townBlocks` asks it to keep houses off.
 */
import type { SKRSContext2D } from '@napi-rs/canvas'
import { type Point, type TileFrame, toPlane } from '../frame'

/** 高崎: the runway from end to end, on its field. */
const runway = [toPlane(118.1152, 24.5352), toPlane(118.1408, 24.5552)] as const
const runwayWay = { x: runway[1].x - runway[0].x, y: runway[1].y - runway[0].y }
const length = Math.hypot(runwayWay.x, runwayWay.y)

/** A point so many units along the runway's line from its first end, and aside to the right. */
function at(along: number, aside: number): Point {
  const [dx, dy] = [runwayWay.x / length, runwayWay.y / length]
  return { x: runway[0].x + dx * along - dy * aside, y: runway[0].y + dy * along + dx * aside }
}

const field = [at(-150, -170), at(length + 150, -170), at(length + 150, 560), at(-150, 560)]
const apron = [at(700, 330), at(2500, 330), at(2500, 540), at(700, 540)]
const terminal = [at(1100, 450), at(2050, 450), at(2050, 530), at(1100, 530)]

const middle = at(length / 2, 200)
const reach = length / 2 + 800

/** Nobody builds here. */
export function isAirfield({ x, y }: Point): boolean {
  // A cheap square test first. `reach` has to exceed the distance from `middle` to the farthest
  // corner of the area tested below, which is under length / 2 + 620.
  if (Math.abs(x - middle.x) > reach || Math.abs(y - middle.y) > reach) return false
  const [dx, dy] = [x - runway[0].x, y - runway[0].y]
  const along = (dx * runwayWay.x + dy * runwayWay.y) / length
  const aside = (dy * runwayWay.x - dx * runwayWay.y) / length
  // Wider than `field` by 50 to 60 units on each side.
  return along > -200 && along < length + 200 && aside > -220 && aside < 620
}

interface AirfieldColours {
  field: string
  apron: string
  runway: string
  terminal: string
}

export function drawAirfield(pen: SKRSContext2D, frame: TileFrame, colours: AirfieldColours) {
  if (!frame.touches(middle, reach)) return
  fill(pen, frame, field, colours.field)
  fill(pen, frame, apron, colours.apron)
  fill(pen, frame, terminal, colours.terminal)
  pen.lineCap = 'butt'
  // The runway lies at 0; the strip at 230 beside it is narrower and stops 60 units short of both
  // ends.
  for (const aside of [0, 230]) {
    pen.strokeStyle = aside ? colours.apron : colours.runway
    pen.lineWidth = Math.max(1, (aside ? 26 : 55) * frame.scale)
    line(pen, frame, [at(aside ? 60 : 0, aside), at(length - (aside ? 60 : 0), aside)])
  }
  pen.lineWidth = Math.max(0.8, 26 * frame.scale)
  // Still in the apron's colour from the loop's last pass. Ending at 340 overlaps the apron, which
  // begins at 330, so no gap shows.
  for (const along of [60, 900, 1800, length - 60]) line(pen, frame, [at(along, 0), at(along, 340)])
  if (frame.scale < 1 / 8) return
  pen.strokeStyle = '#ffffff'
  pen.lineWidth = Math.max(0.7, 1.4 * frame.scale)
  pen.setLineDash([36 * frame.scale, 24 * frame.scale])
  line(pen, frame, [at(90, 0), at(length - 90, 0)])
  // The pen keeps its dashes, so later strokes would be broken too.
  pen.setLineDash([])
}

function fill(pen: SKRSContext2D, frame: TileFrame, corners: Point[], colour: string) {
  pen.fillStyle = colour
  pen.fill(frame.pathOf([corners]))
}

const line = (pen: SKRSContext2D, frame: TileFrame, points: Point[]) => pen.stroke(frame.pathOf([points]))
