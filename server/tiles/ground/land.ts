import type { SKRSContext2D } from '@napi-rs/canvas'
import type { FeatureCollection, Polygon } from 'geojson'
import { readGeography } from '../../world/geography/geographyFiles'
import { lakes, riverAreas } from '../../world/geography/waters'
import { type TileFrame, toPlane } from '../frame'
import { type Box, clipAround, ringsOf, toRing } from './rings'
import { banksIn, drawRiverLines } from './rivers'
import { Shapes } from './shapes'

/** The parts of the plane that the more exact data cover. */
const country = boxOf(73, 17.5, 136, 54)
const region = boxOf(105, 17.5, 127, 42)
const home = boxOf(117.4, 23.9, 119.2, 25.1)
const centre = toPlane(118.3, 24.5)

function boxOf(west: number, south: number, east: number, north: number): Box {
  const upper = toPlane(west, north)
  const lower = toPlane(east, south)
  return { west: upper.x, north: upper.y, east: lower.x, south: lower.y }
}

const rings = (name: string) => ringsOf(readGeography<FeatureCollection<Polygon>>(name))
const worldRings = rings('land-world')
const coarse = new Shapes(worldRings, centre, [], 'nonzero')
const fine = new Shapes(
  [
    ...clipAround(worldRings, country),
    ...clipAround(rings('land-rest'), region),
    ...clipAround(rings('land'), home),
    ...rings('land-home'),
  ],
  centre,
  [country, region, home],
  'nonzero',
)

/** The land, islands and all; lakes count as land. */
export const landOn = ({ scale }: TileFrame): Shapes => (scale < 1 / 4500 ? coarse : fine)

/** Elsewhere only islands of fifteen square kilometres and more are known. */
export function hasFineShores(frame: TileFrame): boolean {
  const { x, y } = frame.under(frame.size / 2, frame.size / 2)
  return x > region.west && x < region.east && y > region.north && y < region.south
}

const wideWater = new Shapes(
  [...riverAreas, ...lakes].flatMap(({ rings }) => rings.map(toRing)),
  centre,
)
const rivers = new Shapes(banksIn, centre, [], 'nonzero')

/** Fills lakes, reservoirs and rivers, which from afar are lines. */
export function fillFreshWater(pen: SKRSContext2D, frame: TileFrame) {
  wideWater.fill(pen, frame)
  if (frame.scale > 1 / 200) rivers.fill(pen, frame)
  drawRiverLines(pen, frame)
}
