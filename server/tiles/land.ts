import type { FeatureCollection, Polygon } from 'geojson'
import region from '../world/geography/land.json'
import home from '../world/geography/land-home.json'
import world from '../world/geography/land-world.json'
import riverAreas from '../world/geography/river-areas.json'
import { lakes } from '../world/waters'
import { type TileFrame, toPlane } from './frame'
import { type Box, clipAround, ringsOf, Shapes } from './shapes'

/** The parts of the plane that the more exact data cover. */
const REGION = boxOf(105, 17.5, 127, 42)
const HOME = boxOf(117.4, 23.9, 119.2, 25.1)
const CENTRE = toPlane(118.3, 24.5)

function boxOf(west: number, south: number, east: number, north: number): Box {
  const upper = toPlane(west, north)
  const lower = toPlane(east, south)
  return { west: upper.x, north: upper.y, east: lower.x, south: lower.y }
}

const rings = (collection: unknown) => ringsOf(collection as FeatureCollection<Polygon>)
const worldRings = rings(world)
const coarse = new Shapes(worldRings, CENTRE)
const fine = new Shapes(
  [...clipAround(worldRings, REGION), ...clipAround(rings(region), HOME), ...rings(home)],
  CENTRE,
  [REGION, HOME],
)

/** The land, islands and all; lakes count as land. */
export const landOn = ({ scale }: TileFrame): Shapes => (scale < 1 / 2900 ? coarse : fine)

/** Lakes, reservoirs and rivers that are wide enough to have two banks. */
export const freshWater = new Shapes(
  [
    ...rings(riverAreas),
    ...rings({
      features: lakes.map(lake => ({ geometry: { type: 'Polygon', coordinates: lake.rings } })),
    }),
  ],
  CENTRE,
)
