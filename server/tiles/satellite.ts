/*
 * Paints a tile of the view from above in layers on one canvas, where order and blend mode decide
 * what covers what. Land is filled first and masks the ground, towns, airfield and beaches; the
 * sea is then slid beneath, and fresh water, surf and roads come on top. Ground and sea share the
 * per-pixel loop in `paint`, which works at half the tile's size, and `lay` stretches its result.
 */
import type { Canvas, SKRSContext2D } from '@napi-rs/canvas'
import { clamp } from '../../src/base/numbers'
import type { TileFrame } from './frame'
import { noteCoarseShores } from './ground/coarseShores'
import type { Colour } from './ground/colour'
import { LandCover } from './ground/cover'
import { fillFreshWater, landOn } from './ground/land'
import { NearLand } from './ground/nearLand'
import { fadeAtMouths } from './ground/rivers'
import { Sea } from './ground/sea'
import { type Terrain, terrainOf } from './ground/terrain'
import { drawBeaches, drawSurf } from './ground/waterside'
import { lineOf, waysOn } from './roads/ways'
import { blankCanvas, painted } from './scratch'
import { drawAirfield } from './town/airfield'
import { drawTowns } from './town/buildings'

const airfield = { field: '#78875d', apron: '#a3a39c', runway: '#6f7173', terminal: '#d3d8da' }

/** The world from above. The ground is painted coarsely, everything with an edge is drawn over it. */
export function drawSatellite(frame: TileFrame): Canvas {
  const canvas = blankCanvas('tile', frame.size)
  const pen = canvas.getContext('2d')
  const ground = frame.resized(frame.size / 2)
  const terrain = terrainOf(ground)
  const land = new NearLand(ground)
  landOn(frame).fill(pen, frame)
  // What follows keeps to the land, and the sea goes under it all.
  pen.globalCompositeOperation = 'source-atop'
  // Laid at once, because `paint` returns the shared 'ground' canvas, which the call for the sea
  // further down wipes and reuses.
  lay(pen, frame, paint(ground, terrain, new LandCover(ground, terrain)))
  if (frame.scale >= 1 / 8) drawTowns(pen, frame, land)
  drawAirfield(pen, frame, airfield)
  if (frame.scale >= 1 / 32) drawBeaches(pen, frame)
  pen.globalCompositeOperation = 'destination-over'
  noteCoarseShores(pen, frame, '#ffffffa0')
  const fresh = blankCanvas('fresh water', frame.size)
  const brush = fresh.getContext('2d')
  brush.fillStyle = 'rgb(44, 76, 78)'
  fillFreshWater(brush, frame)
  // Fresh water first serves as an eraser: it cuts its shape out of the land, so that the sea
  // drawn beneath fills the hole.
  pen.globalCompositeOperation = 'destination-out'
  pen.drawImage(fresh, 0, 0)
  pen.globalCompositeOperation = 'destination-over'
  lay(pen, frame, paint(ground, terrain, new Sea(ground, terrain, land)))
  pen.globalCompositeOperation = 'source-over'
  // Only after the cut, so that the hole keeps its full shape while the colour laid into it is
  // altered.
  fadeAtMouths(brush, frame)
  // Lakes and rivers are murkier than the sea that shines through them.
  pen.globalAlpha = 0.7
  pen.drawImage(fresh, 0, 0)
  pen.globalAlpha = 1
  if (frame.scale >= 1 / 5) drawSurf(pen, frame)
  drawRoads(pen, frame)
  if (frame.yearsAgo > 0) fade(pen, frame)
  return canvas
}

/** Older pictures are paler. */
function fade(pen: SKRSContext2D, { size, yearsAgo }: TileFrame) {
  // Grows by 0.018 a year: 10 years give 0.18, and from 17 years on it stays at 0.3.
  pen.fillStyle = `rgba(214, 206, 178, ${Math.min(0.3, yearsAgo * 0.018)})`
  pen.fillRect(0, 0, size, size)
}

/**
 * `toRow` has to be called for a row before `paint` is called for its pixels; the result goes into
 * `out`.
 */
interface Paint {
  toRow(py: number): void
  paint(px: number, x: number, y: number, light: number, out: Colour): void
}

function paint({ size, scale, origin, right, down }: TileFrame, terrain: Terrain, cover: Paint): Canvas {
  const colour = { r: 0, g: 0, b: 0 }
  // Far views are shaded as if the mountains were higher.
  const relief = 1.1 * scale ** -0.33
  return painted('ground', size, pixels => {
    for (let py = 0, at = 0; py < size; py++) {
      for (const rows of [terrain.low, terrain.height, terrain.slope, cover]) rows.toRow(py)
      for (let px = 0; px < size; px++, at += 4) {
        const x = origin.x + px * right.x + py * down.x
        const y = origin.y + px * right.y + py * down.y
        // At a scale of 1/8 `relief` is about 2.2, so a slope of 0.5 already reaches the limit of
        // 1.
        const light = clamp(terrain.slope.at(px) * relief, -1, 1)
        cover.paint(px, x, y, light, colour)
        pixels[at] = colour.r
        pixels[at + 1] = colour.g
        pixels[at + 2] = colour.b
        // The pixel buffer is reused without being cleared, so all four bytes must be written for
        // each pixel.
        pixels[at + 3] = 255
      }
    }
  })
}

function lay(pen: SKRSContext2D, { size }: TileFrame, picture: Canvas) {
  pen.drawImage(picture, 0, 0, size, size)
}

/** Metres across, by rank. */
const roadWidths = [0, 30, 26, 18, 13]

/** Asphalt, with a pale verge where there is room for one; tunnels do not show. */
function drawRoads(pen: SKRSContext2D, frame: TileFrame) {
  const seen = waysOn(frame, 100).filter(
    ({ kind, rank }) => kind !== 'tunnel' && frame.scale > [0, 1 / 300, 1 / 150, 1 / 70, 1 / 40][rank]!,
  )
  pen.lineJoin = 'round'
  pen.lineCap = 'round'
  for (const rank of [4, 3, 2, 1]) {
    // One path for the whole rank, so that the translucent stroke does not darken where two of its
    // roads cross. Lower ranks come later in the loop and lie on top.
    const line = lineOf(frame, seen, way => way.rank === rank)
    const width = Math.max(roadWidths[rank]! * frame.scale, 1.4)
    // At a scale of 1/4 a motorway is 7.5 pixels wide and gets a verge; a street, at 3.25, stays a
    // plain line.
    const hasVerge = width >= 5
    pen.strokeStyle = hasVerge ? 'rgba(206, 200, 186, 0.75)' : 'rgba(160, 157, 150, 0.75)'
    pen.lineWidth = width
    pen.stroke(line)
    if (!hasVerge) continue
    pen.strokeStyle = '#8b8a86'
    pen.lineWidth = width * 0.76
    pen.stroke(line)
    pen.strokeStyle = 'rgba(228, 226, 214, 0.8)'
    pen.lineWidth = width * 0.07
    pen.stroke(line)
  }
}
