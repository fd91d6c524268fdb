import type { SKRSContext2D } from '@napi-rs/canvas'
import { type Point, type TileFrame, toPlane } from '../frame'

/** 高崎: the runway from end to end, on its field. */
const RUNWAY = [toPlane(118.1152, 24.5352), toPlane(118.1408, 24.5552)] as const
const ALONG = { x: RUNWAY[1].x - RUNWAY[0].x, y: RUNWAY[1].y - RUNWAY[0].y }
const LENGTH = Math.hypot(ALONG.x, ALONG.y)

/** A point so many units along the runway's line from its first end, and aside to the right. */
function at(along: number, aside: number): Point {
  const [dx, dy] = [ALONG.x / LENGTH, ALONG.y / LENGTH]
  return { x: RUNWAY[0].x + dx * along - dy * aside, y: RUNWAY[0].y + dy * along + dx * aside }
}

const FIELD = [at(-150, -170), at(LENGTH + 150, -170), at(LENGTH + 150, 560), at(-150, 560)]
const APRON = [at(700, 330), at(2500, 330), at(2500, 540), at(700, 540)]
const TERMINAL = [at(1100, 450), at(2050, 450), at(2050, 530), at(1100, 530)]

const MIDDLE = at(LENGTH / 2, 200)
const REACH = LENGTH / 2 + 800

/** Nobody builds here. */
export function isAirfield({ x, y }: Point): boolean {
  if (Math.abs(x - MIDDLE.x) > REACH || Math.abs(y - MIDDLE.y) > REACH) return false
  const [dx, dy] = [x - RUNWAY[0].x, y - RUNWAY[0].y]
  const along = (dx * ALONG.x + dy * ALONG.y) / LENGTH
  const aside = (dy * ALONG.x - dx * ALONG.y) / LENGTH
  return along > -200 && along < LENGTH + 200 && aside > -220 && aside < 620
}

export interface AirfieldColours {
  field: string
  apron: string
  runway: string
  terminal: string
}

export function drawAirfield(pen: SKRSContext2D, frame: TileFrame, colours: AirfieldColours) {
  if (!frame.touches(MIDDLE, REACH)) return
  fill(pen, frame, FIELD, colours.field)
  fill(pen, frame, APRON, colours.apron)
  fill(pen, frame, TERMINAL, colours.terminal)
  pen.lineCap = 'butt'
  for (const aside of [0, 230]) {
    pen.strokeStyle = aside ? colours.apron : colours.runway
    pen.lineWidth = Math.max(1, (aside ? 26 : 55) * frame.scale)
    line(pen, frame, [at(aside ? 60 : 0, aside), at(LENGTH - (aside ? 60 : 0), aside)])
  }
  pen.lineWidth = Math.max(0.8, 26 * frame.scale)
  for (const along of [60, 900, 1800, LENGTH - 60]) line(pen, frame, [at(along, 0), at(along, 340)])
  if (frame.scale < 1 / 8) return
  pen.strokeStyle = '#ffffff'
  pen.lineWidth = Math.max(0.7, 1.4 * frame.scale)
  pen.setLineDash([36 * frame.scale, 24 * frame.scale])
  line(pen, frame, [at(90, 0), at(LENGTH - 90, 0)])
  pen.setLineDash([])
}

function fill(pen: SKRSContext2D, frame: TileFrame, corners: Point[], colour: string) {
  pen.fillStyle = colour
  pen.fill(frame.pathOf([corners]))
}

const line = (pen: SKRSContext2D, frame: TileFrame, points: Point[]) => pen.stroke(frame.pathOf([points]))
