import type { Wgs84 } from '../../../src/base/coordinates'
import { readGeography } from './geographyFiles'

type Nested = number | Nested[]

/** TopoJSON: two neighbours share the border between them. */
interface Topology {
  transform: { scale: [number, number]; translate: [number, number] }
  /** Borders from one meeting point to the next, as steps from point to point. */
  arcs: [east: number, north: number][][]
  /** Each names its borders; the others' ends of shared ones are negative, from -1 on. */
  objects: { districts: { geometries: { id: string; arcs: Nested[] }[] } }
}

/** Only this much stays of the file, which would take twenty times the memory as lists of points. */
interface Outline {
  code: string
  /** X and y in turn, on the file's own grid. */
  borders: Int32Array[]
  west: number
  south: number
  east: number
  north: number
}

const { transform, outlines } = readOutlines()

function readOutlines() {
  const { transform, arcs, objects } = readGeography<Topology>('district-outlines')
  const borders = arcs.map(steps => {
    const line = new Int32Array(steps.length * 2)
    steps.forEach(([east, north], i) => {
      line[2 * i] = east + (line[2 * i - 2] ?? 0)
      line[2 * i + 1] = north + (line[2 * i - 1] ?? 0)
    })
    return line
  })
  const outlines = objects.districts.geometries.map(({ id, arcs }): Outline => {
    const own = (arcs.flat(3) as number[]).map(arc => borders[arc < 0 ? ~arc : arc]!)
    const [xs, ys] = [0, 1].map(axis => own.flatMap(line => [...line].filter((_, i) => i % 2 === axis)))
    const box = {
      west: Math.min(...xs!),
      south: Math.min(...ys!),
      east: Math.max(...xs!),
      north: Math.max(...ys!),
    }
    return { code: id, borders: own, ...box }
  })
  return { transform, outlines }
}

/** Of the district round a place; they reach out over the sea and over the country's border. */
export function districtCodeAt({ lat, lng }: Wgs84): string | undefined {
  const { scale, translate } = transform
  const [x, y] = [(lng - translate[0]) / scale[0], (lat - translate[1]) / scale[1]]
  const mayCover = ({ west, south, east, north }: Outline) =>
    x >= west && x <= east && y >= south && y <= north
  // In whatever order its borders come, the way out of a district crosses them an odd number of times.
  const covers = ({ borders }: Outline) =>
    borders.reduce((sum, border) => sum + crossings(border, x, y), 0) % 2 === 1
  return outlines.find(outline => mayCover(outline) && covers(outline))?.code
}

/** How often the way to the east crosses a border. */
function crossings(border: Int32Array, x: number, y: number): number {
  let count = 0
  for (let i = 2; i < border.length; i += 2) {
    const [ay, by] = [border[i - 1]!, border[i + 1]!]
    if (ay > y === by > y) continue
    const [ax, bx] = [border[i - 2]!, border[i]!]
    if (x < ax + ((y - ay) / (by - ay)) * (bx - ax)) count++
  }
  return count
}
