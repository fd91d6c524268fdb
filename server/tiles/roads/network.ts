/*
 * Draws roads and ferries on a tile, either as a full map with edged roads or as thin lines over a
 * picture from above. Both ways take the roads near the tile once, go through the ranks from 4 to
 * 1 so that greater roads end on top, and get their widths from the same table. Widths there are
 * in the app's pixels and are multiplied by the tile's ratio before drawing.
 */
import type { SKRSContext2D } from '@napi-rs/canvas'
import { ferries } from '../../world/geography/farNames'
import { type TileFrame, toPlane } from '../frame'
import { lineOf, type Way, waysOn } from './ways'

/** How roads of a rank are drawn: the app's pixels across at some zooms, surface and edge. */
interface Style {
  from: number
  /**
   * In rising order of zoom, which `widthAt` relies on; between two entries the width is worked
   * out.
   */
  widths: [zoom: number, width: number][]
  surface: string
  edge: string
}

const styles: Record<number, Style> = {
  1: {
    from: 5,
    widths: [
      [5, 0.7],
      [8, 1.6],
      [11, 3],
      [14, 6.5],
      [16, 13],
      [18, 34],
    ],
    surface: '#fbc679',
    edge: '#e39c45',
  },
  2: {
    from: 8,
    widths: [
      [8, 0.8],
      [11, 2.2],
      [14, 5.5],
      [16, 12],
      [18, 32],
    ],
    surface: '#fde59a',
    edge: '#e2bf5f',
  },
  3: {
    from: 8,
    widths: [
      [8, 0.5],
      [11, 1.6],
      [14, 4.5],
      [16, 10],
      [18, 26],
    ],
    surface: '#ffffff',
    edge: '#cfc9bc',
  },
  4: {
    from: 13,
    widths: [
      [13, 1.5],
      [16, 8],
      [18, 20],
    ],
    surface: '#ffffff',
    edge: '#d5d0c4',
  },
}

/** The app's pixels across of a road over the picture, which shows how wide it is, by rank. */
const thin = [0, 2.2, 1.8, 1.4, 1]

const ferryWays = ferries.map(line => line.map(([lng, lat]) => toPlane(lng, lat)))

const isTunnel = ({ kind }: Way) => kind === 'tunnel'
const isOpen = ({ kind }: Way) => kind !== 'tunnel'
const isBridge = ({ kind }: Way) => kind === 'bridge'

/** Roads with their edges, the greater ones above the lesser; bridges rise, tunnels are dashed. */
export function drawNetwork(pen: SKRSContext2D, frame: TileFrame, zoom: number) {
  const ratio = frame.size / 256
  const seen = waysOn(frame, 60 / frame.scale)
  pen.lineJoin = 'round'
  if (zoom >= 11) drawFerries(pen, frame, ratio)
  const layers = [4, 3, 2, 1].flatMap(rank => {
    const style = styles[rank]!
    const ways = seen.filter(way => way.rank === rank)
    return zoom < style.from || ways.length === 0
      ? []
      : [{ style, ways, width: widthAt(style, zoom) * ratio }]
  })
  // All edges are drawn before any surface, so that where roads meet the surfaces run into each
  // other with no edge across the junction.
  for (const { style, ways, width } of layers) {
    // Too narrow for an edge to show beside the surface; the second pass then draws the road in
    // its edge colour instead. This is measured in the tile's pixels, so a tile of 512 has edges
    // from 1.25 of the app's pixels on.
    if (width < 2.5) continue
    pen.lineCap = 'butt'
    pen.strokeStyle = style.edge
    pen.lineWidth = width + ratio * 1.3
    pen.setLineDash([])
    pen.stroke(lineOf(frame, ways, isOpen))
    pen.setLineDash([ratio * 4, ratio * 3])
    pen.stroke(lineOf(frame, ways, isTunnel))
    pen.setLineDash([])
    pen.strokeStyle = '#a39c8c'
    // Bridges already got the common edge as open ways; this darker one is wider and covers it.
    // Its extra width grows with the zoom up to 2, reached at zoom 14.
    pen.lineWidth = width + ratio * Math.min(2, zoom / 7)
    pen.stroke(lineOf(frame, ways, isBridge))
  }
  for (const { style, ways, width } of layers) {
    // Round ends close the gaps where two ways of a road meet at an angle.
    pen.lineCap = 'round'
    pen.strokeStyle = width < 2.5 ? style.edge : style.surface
    pen.lineWidth = width
    pen.globalAlpha = 1
    pen.stroke(lineOf(frame, ways, isOpen))
    pen.globalAlpha = 0.45
    pen.stroke(lineOf(frame, ways, isTunnel))
    pen.globalAlpha = 1
  }
}

/** Roads over the picture from above, as lines of which the colour and width tell the rank. */
export function drawThinNetwork(pen: SKRSContext2D, frame: TileFrame, zoom: number) {
  const ratio = frame.size / 256
  const seen = waysOn(frame, 60 / frame.scale)
  pen.lineJoin = 'round'
  pen.lineCap = 'round'
  for (const rank of [4, 3, 2, 1]) {
    const style = styles[rank]!
    if (zoom < style.from) continue
    pen.strokeStyle = style.surface
    // The table's width counts only while it is the smaller: rank 1 has 0.7 at zoom 5, but 2.2
    // instead of 6.5 at zoom 14.
    pen.lineWidth = Math.min(thin[rank]!, widthAt(style, zoom)) * ratio
    pen.globalAlpha = 0.8
    pen.stroke(lineOf(frame, seen, way => way.rank === rank && isOpen(way)))
    pen.globalAlpha = 0.4
    pen.stroke(lineOf(frame, seen, way => way.rank === rank && isTunnel(way)))
  }
  pen.globalAlpha = 1
  if (zoom >= 11) drawFerries(pen, frame, ratio)
}

function drawFerries(pen: SKRSContext2D, frame: TileFrame, ratio: number) {
  pen.setLineDash([ratio * 5, ratio * 3])
  pen.lineCap = 'butt'
  pen.strokeStyle = '#5f95c4'
  pen.lineWidth = ratio * 1.1
  pen.stroke(frame.pathOf(ferryWays))
  // The dashes would otherwise stay on the pen and break up the road surfaces drawn after the
  // ferries.
  pen.setLineDash([])
}

/**
 * Grows by an equal factor per zoom between two entries: rank 1 at zoom 17 lies halfway between 13
 * and 34 and gets 13 * (34 / 13) ** 0.5, about 21. Beyond the last entry the width stays as it is
 * there.
 */
function widthAt({ widths }: Style, zoom: number): number {
  const next = widths.findIndex(([at]) => at >= zoom)
  if (next === -1) return widths.at(-1)![1]
  const [to, wide] = widths[next]!
  const [from, narrow] = widths[Math.max(0, next - 1)]!
  // At or below the first entry both ends are the same one, and the division would be by zero.
  return to === from ? wide : narrow * (wide / narrow) ** ((zoom - from) / (to - from))
}
