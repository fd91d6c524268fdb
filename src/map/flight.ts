import { convertCoordinates, type Position } from '../base/coordinates'
import { clamp } from '../base/numbers'
import { haversineMeters } from '../shared/distance'

type Steps = readonly (readonly [below: number, milliseconds: number])[]

const byMetres: Steps = [
  [100, 450],
  [1000, 700],
  [5000, 1000],
  [20_000, 1400],
  [100_000, 1900],
  [500_000, 2500],
  [2_000_000, 3200],
  [7_000_000, 3800],
  [Number.POSITIVE_INFINITY, 4500],
]
const byPixels: Steps = [
  [10, 120],
  [30, 180],
  [80, 260],
  [160, 360],
  [320, 500],
  [640, 700],
  [1280, 900],
  [2560, 1200],
  [Number.POSITIVE_INFINITY, 1500],
]

const stepFor = (steps: Steps, value: number) => (steps.find(([below]) => value < below) ?? steps.at(-1)!)[1]

/** How many milliseconds a flight between two places lasts. */
export const flyDurationForDistance = (from: Position, to: Position) =>
  stepFor(byMetres, haversineMeters(from, to))

/** For a flight at the present zoom to something that is in view: what counts is how far it is on the screen. */
export function cameraFlyDurationByPixels(from: Position, to: Position, zoom: number): number {
  const target = convertCoordinates(to, from.system)
  const latitude = (clamp((from.lat + target.lat) / 2, -85, 85) * Math.PI) / 180
  const metresPerPixel = (Math.cos(latitude) * 40_075_016.68557849) / (2 ** zoom * 256)
  return stepFor(byPixels, haversineMeters(from, target) / metresPerPixel)
}
