import { landmarks } from './landmarks'

/** Square kilometres; the data have no outlines of these small waters, only where they lie. */
const sizes: Record<string, number> = {
  湖边水库: 0.5,
  坂头水库: 2.4,
  石兜水库: 2.1,
  汀溪水库: 2.2,
  竹坝水库: 0.8,
  上李水库: 0.07,
  万石湖: 0.08,
}

interface Reservoir {
  name: string
  areaKm2: number
  /** Longitude and latitude, WGS-84, closed. */
  ring: [number, number][]
}

/** Outlines with the branching arms of a dammed valley, always the same for the same name. */
export const reservoirs: Reservoir[] = landmarks.flatMap(({ name, position }, i) => {
  const areaKm2 = sizes[name]
  if (!areaKm2) return []
  const points = 96
  const ring = Array.from({ length: points }, (_, step): [number, number] => {
    const angle = (step / points) * 2 * Math.PI
    const metres = Math.sqrt((areaKm2 * 1e6) / Math.PI) * reach(angle, i)
    const north = metres * Math.sin(angle)
    const east = metres * Math.cos(angle)
    const widthOfDegree = 111320 * Math.cos((position.lat * Math.PI) / 180)
    return [round(position.lng + east / widthOfDegree), round(position.lat + north / 110950)]
  })
  return [{ name, areaKm2, ring: [...ring, ring[0]!] }]
})

/** How far the shore lies out in a direction, 1 on average: a long lake with coves of all sizes. */
function reach(angle: number, seed: number): number {
  const waves = [0.34, 0.2, 0.05, 0.13, 0.04, 0.09, 0.03, 0.05, 0.05]
  return waves.reduce((sum, height, i) => sum + height * Math.sin((i + 2) * angle + seed * (i + 1.7)), 0.96)
}

function round(degrees: number): number {
  return Math.round(degrees * 1e5) / 1e5
}
