/*
 * Draws three kinds of tile: the full map, roads with names, and coasts with names. The full map
 * fills the land, tints it and adds streets within its shape, then puts the sea underneath and
 * fresh water, roads and names on top. The other two leave the canvas transparent between their
 * lines and finish by coarsening its opacity. All three return the shared 'tile' canvas, so a
 * result must be used before the next tile of that size is begun.
 */
import { type Canvas, Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import { clamp } from '../../src/base/numbers'
import { mix, step } from '../world/smooth'
import { type TileFrame, zoomOf } from './frame'
import { noteCoarseShores } from './ground/coarseShores'
import { fillFreshWater, landOn } from './ground/land'
import { NearLand } from './ground/nearLand'
import { type Terrain, terrainOf } from './ground/terrain'
import { drawLabels } from './names/names'
import { drawNetwork, drawThinNetwork } from './roads/network'
import { blankCanvas, painted } from './scratch'
import { drawAirfield } from './town/airfield'
import { townBlocks } from './town/blocks'
import { townsOver } from './town/density'
import { buildingsOn } from './town/plans'
import { isBroad } from './town/streets'

const airfield = { field: '#e9eaf2', apron: '#dcdde8', runway: '#c6c8d8', terminal: '#cfd0e0' }
/** As the sea near the shore, so that no edge shows where a river ends in it. */
const water = '#acd3f3'

/** The plain map: land, water, towns, roads and names. */
export function drawStandard(frame: TileFrame, underApp = false): Canvas {
  const canvas = blankCanvas('tile', frame.size)
  const pen = canvas.getContext('2d')
  const zoom = zoomOf(frame)
  // The tints are computed on 128 by 128 points whatever the tile's size, and stretched when
  // drawn.
  const ground = frame.resized(128)
  const terrain = terrainOf(ground)
  landOn(frame).fill(pen, frame)
  // What follows keeps to the land, and the sea goes under it all.
  pen.globalCompositeOperation = 'source-atop'
  // Drawn before `tint` is called again for the sea, since both calls paint on the same 'tint'
  // canvas.
  pen.drawImage(tint(ground, terrain, landTint(ground, zoom)), 0, 0, frame.size, frame.size)
  if (zoom >= 13) drawStreets(pen, frame, zoom)
  if (zoom >= 10) drawAirfield(pen, frame, airfield)
  pen.globalCompositeOperation = 'destination-over'
  // Before the sea, because with this blend mode whatever is drawn first ends up on top.
  noteCoarseShores(pen, frame, '#4a7fae')
  pen.drawImage(tint(ground, terrain, seaTint), 0, 0, frame.size, frame.size)
  pen.globalCompositeOperation = 'source-over'
  pen.fillStyle = water
  // Over the streets, which were traced without regard to rivers and lakes; the network follows,
  // so its roads can cross the water.
  fillFreshWater(pen, frame)
  drawNetwork(pen, frame, zoom)
  drawLabels(pen, frame, { underApp })
  return canvas
}

/** Roads and names alone, to lie over the view from above. */
export function drawRoadOverlay(frame: TileFrame, underApp = false): Canvas {
  const canvas = blankCanvas('tile', frame.size)
  const pen = canvas.getContext('2d')
  drawThinNetwork(pen, frame, zoomOf(frame))
  drawLabels(pen, frame, { underApp, onPicture: true })
  coarsenOpacity(pen, frame.size)
  return canvas
}

/** Coasts and names alone, to lie over what hides the ground, such as clouds. */
export function drawCoasts(frame: TileFrame): Canvas {
  const canvas = blankCanvas('tile', frame.size)
  const pen = canvas.getContext('2d')
  pen.lineJoin = 'round'
  // The wide dark line goes first and the narrow pale one over it, which leaves a dark rim of 1.2
  // pixels on either side.
  for (const [colour, width] of [
    ['#0a203666', 4],
    ['#ffffffd9', 1.6],
  ] as const) {
    pen.strokeStyle = colour
    landOn(frame).stroke(pen, frame, width)
  }
  drawLabels(pen, frame, { underApp: false, onPicture: true })
  coarsenOpacity(pen, frame.size)
  return canvas
}

/** Sixteen degrees of opacity look as good, and take a quarter of the picture's bytes away. */
function coarsenOpacity(pen: SKRSContext2D, size: number) {
  const picture = pen.getImageData(0, 0, size, size)
  const { data } = picture
  for (let at = 3; at < data.length; at += 4) {
    const opacity = data[at]!
    // Multiples of 17 run from 0 to 255 in sixteen values: 100 becomes 102, 8 becomes 0 and 250
    // becomes 255. Fully clear and fully opaque pixels would not change, so they are passed over.
    if (opacity > 0 && opacity < 255) data[at] = Math.round(opacity / 17) * 17
  }
  pen.putImageData(picture, 0, 0)
}

type Tint = (px: number, py: number, terrain: Terrain, x: number, y: number) => [number, number, number]

function tint(frame: TileFrame, terrain: Terrain, colour: Tint): Canvas {
  const { size } = frame
  return painted('tint', size, pixels => {
    for (let py = 0, at = 0; py < size; py++) {
      // The fields are read one row at a time, so they must be moved to this row before a `Tint`
      // asks them for a pixel.
      for (const field of [terrain.low, terrain.height, terrain.slope]) field.toRow(py)
      for (let px = 0; px < size; px++, at += 4) {
        const { x, y } = frame.under(px, py)
        const [r, g, b] = colour(px, py, terrain, x, y)
        pixels[at] = r
        pixels[at + 1] = g
        pixels[at + 2] = b
        pixels[at + 3] = 255
      }
    }
  })
}

/** Paler over shallow ground. */
const seaTint: Tint = (px, _py, { low }) => {
  // Depth is `low` with its sign turned. The range down to 120 makes up 0.6 of the darkening and
  // the long one down to 3500 the other 0.4, so differences near the shore show most.
  const deep = step(5, 120, -low.at(px)) * 0.6 + step(120, 3500, -low.at(px)) * 0.4
  // The pale ends, 172, 211 and 243, are the same colour as `water`; change them together.
  return [mix(172, 138, deep), mix(211, 187, deep), mix(243, 229, deep)]
}

/** Green hills with a little light and shade, and a warmer ground under towns. */
function landTint(frame: TileFrame, zoom: number): Tint {
  const town = townsOver(frame)
  const relief = 0.5 * frame.scale ** -0.33
  return (px, _py, { low, height, slope }, x, y) => {
    const rise = height.at(px) - low.at(px)
    const wood = step(10, 130, rise + low.at(px) * 0.3)
    // Woods win over towns: where `wood` is 1 nothing counts as built. Below zoom 8 the towns are
    // not looked up at all.
    const built = zoom < 8 ? 0 : step(0.5, 0.75, town(x, y)) * (1 - wood)
    // Shade may darken by 0.09 but lighten by only 0.05, which keeps the pale ground from washing
    // out.
    const shade = 1 + clamp(slope.at(px) * relief * 0.16, -0.09, 0.05)
    return [
      shade * mix(mix(246, 218, wood), 240, built),
      shade * mix(mix(244, 233, wood), 236, built),
      shade * mix(mix(236, 207, wood), 230, built),
    ]
  }
}

function drawStreets(pen: SKRSContext2D, frame: TileFrame, zoom: number) {
  const blocks = townBlocks(frame, new NearLand(frame.resized(256)))
  const [parks, houses, minor, broad] = [new Path2D(), new Path2D(), new Path2D(), new Path2D()]
  for (const block of blocks) {
    const [a, b, c, d] = block.corners
    if (block.quarter === 'park') frame.trace(parks, [a, b, c, d])
    // The four sides are sorted by the street they lie on: a to b and d to c follow rows, a to d
    // and b to c follow columns. The far sides take the number plus one, so that neighbouring
    // blocks agree on the street between them.
    frame.trace(isBroad(block.row) ? broad : minor, [a, b])
    frame.trace(isBroad(block.column) ? broad : minor, [a, d])
    frame.trace(isBroad(block.row + 1) ? broad : minor, [d, c])
    frame.trace(isBroad(block.column + 1) ? broad : minor, [b, c])
    if (zoom < 16) continue
    for (const { corners } of buildingsOn(block)) {
      frame.trace(houses, corners)
      // Adds the fourth wall, which the outline drawn from zoom 17 on needs; a fill would close by
      // itself.
      houses.closePath()
    }
  }
  pen.fillStyle = '#cfe8c4'
  pen.fill(parks)
  pen.fillStyle = '#e2ded5'
  pen.strokeStyle = '#d0cabd'
  pen.lineWidth = 1
  pen.fill(houses)
  if (zoom >= 17) pen.stroke(houses)
  const width = 13 * frame.scale
  pen.lineCap = 'round'
  if (zoom >= 14) {
    drawStreet(pen, minor, Math.max(1.6, width * 0.75), zoom >= 15)
  }
  // Broad streets come last, so that they run on unbroken where minor ones join them.
  drawStreet(pen, broad, Math.max(2, width * 1.3), zoom >= 14)
}

function drawStreet(pen: SKRSContext2D, path: Path2D, width: number, edged: boolean) {
  if (edged) {
    pen.strokeStyle = '#d9d4c9'
    // Leaves one pixel of edge on each side. The whole path gets its edge before any white is
    // drawn, so crossings stay open.
    pen.lineWidth = width + 2
    pen.stroke(path)
  }
  pen.strokeStyle = '#ffffff'
  pen.lineWidth = width
  pen.stroke(path)
}
