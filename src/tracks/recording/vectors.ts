import { metresPerDegree, radians } from '../../shared/distance'

/** To the east and to the north. */
export type Vector = readonly [number, number]

export const length = (vector: Vector) => Math.hypot(...vector)

export const scaled = ([x, y]: Vector, by: number): Vector => [x * by, y * by]

export const sum = (a: Vector, b: Vector): Vector => [a[0] + b[0], a[1] + b[1]]

/** In degrees from north. */
export const towards = (degrees: number, length: number): Vector => [
  length * Math.sin(radians(degrees)),
  length * Math.cos(radians(degrees)),
]

interface Place {
  lat: number
  lon: number
}

/** Metres from one place to another one near by. */
export const offset = (from: Place, to: Place): Vector => [
  (to.lon - from.lon) * metresPerDegree * Math.cos(radians(from.lat)),
  (to.lat - from.lat) * metresPerDegree,
]
