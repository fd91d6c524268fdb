import type { Wgs84 } from '../../../src/base/coordinates'
import { readGeography } from './geographyFiles'
import { covers } from './outlines'

type Line = [lng: number, lat: number][]

/** TopoJSON: two neighbours share the border between them. */
interface Topology {
  transform: { scale: [number, number]; translate: [number, number] }
  /** Borders from one meeting point to the next, as steps from point to point. */
  arcs: Line[]
  objects: { districts: { geometries: (Polygon | MultiPolygon)[] } }
}
/** Each ring names its borders; those that it follows backwards are negative, from -1 on. */
interface Polygon {
  type: 'Polygon'
  id: string
  arcs: number[][]
}
interface MultiPolygon {
  type: 'MultiPolygon'
  id: string
  arcs: number[][][]
}

const { transform, arcs, objects } = readGeography<Topology>('district-outlines')

const borders = arcs.map((steps): Line => {
  const { scale, translate } = transform
  let [x, y] = [0, 0]
  return steps.map(([east, north]) => {
    x += east
    y += north
    return [translate[0] + x * scale[0], translate[1] + y * scale[1]]
  })
})
const borderOf = (arc: number) => (arc < 0 ? borders[~arc]!.toReversed() : borders[arc]!)

const outlines = objects.districts.geometries.map(district => ({
  code: district.id,
  rings: (district.type === 'Polygon' ? district.arcs : district.arcs.flat()).map(ring =>
    ring.flatMap(borderOf),
  ),
}))

/** Of the district round a place; they reach out over the sea and over the country's border. */
export const districtCodeAt = (at: Wgs84): string | undefined =>
  outlines.find(({ rings }) => covers(rings, at))?.code
