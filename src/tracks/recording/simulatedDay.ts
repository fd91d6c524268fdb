import { wgs84 } from '../../base/coordinates'
import { fixFromPhone, type LocationFix } from '../../location/locationFix'

export interface Leg {
  minutes: number
  /** Metres a second. */
  speed: number
  /** How many degrees the way bends in a second, to one side and then to the other. */
  bend?: number
  /** The phone measures nothing: there is no sky, or it sleeps. */
  hidden?: boolean
  /** Metres, by which the phone says that it may be wrong; some 6 unless told otherwise. */
  accuracy?: number
}

/** Twelve hours: the drive with a tunnel and a motorway, a boat, a walk, long sitting, and back. */
const fishingTrip: readonly Leg[] = [
  { minutes: 15, speed: 11, bend: 2 },
  { minutes: 2, speed: 0 },
  { minutes: 25, speed: 31, bend: 0.3 },
  { minutes: 3, speed: 18, hidden: true },
  { minutes: 12, speed: 14, bend: 1.5 },
  { minutes: 20, speed: 1.3, bend: 3 },
  { minutes: 190, speed: 0 },
  { minutes: 40, speed: 6, bend: 1 },
  { minutes: 75, speed: 0 },
  { minutes: 35, speed: 1.8, bend: 2 },
  { minutes: 200, speed: 0 },
  { minutes: 43, speed: 1.2, bend: 4 },
  { minutes: 60, speed: 17, bend: 1 },
]

const startAt = Date.parse('2026-05-01T05:30:00+08:00')

/** The same in every run with the same seed. */
function figures(seed: number) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

const metresPerDegree = 111_195

/** Metres. */
const usualAccuracy = 6

/**
 * What a phone measures on such a day, for tests. Its positions are wrong by some three metres, which change over two
 * minutes, also at rest; and now and then a few in a row are wrong by up to 1.5 km.
 */
export function simulatedDay(legs = fishingTrip, seed = 1) {
  const chance = figures(seed)
  const phases = [chance(), chance(), chance(), chance()] as const
  const fixes: LocationFix[] = []
  let [east, north, heading, seconds, distance] = [0, 0, 60, 0, 0]
  let nextFix = 0
  let thrownOff = { fixes: 0, east: 0, north: 0 }

  const wander = (phase: number, other: number) =>
    2.4 * Math.sin((seconds / 119 + phase) * 2 * Math.PI) +
    1.4 * Math.sin((seconds / 67 + other) * 2 * Math.PI) +
    (chance() - 0.5) * 0.6

  const measure = (speed: number, poor?: number) => {
    if (thrownOff.fixes > 0) thrownOff.fixes--
    else if (chance() < 0.003) {
      const far = 40 + chance() * 1500
      const towards = chance() * 2 * Math.PI
      thrownOff = {
        fixes: Math.floor(chance() * 5),
        east: far * Math.sin(towards),
        north: far * Math.cos(towards),
      }
    } else thrownOff = { fixes: 0, east: 0, north: 0 }
    const error = (poor ?? usualAccuracy) / usualAccuracy
    const x = east + error * wander(phases[0], phases[1]) + thrownOff.east
    const y = north + error * wander(phases[2], phases[3]) + thrownOff.north
    const lat = 24.4 + y / metresPerDegree
    const lng = 118.1 + x / (metresPerDegree * Math.cos((24.4 * Math.PI) / 180))
    const accuracy = 3.5 + chance() * 5
    fixes.push(
      fixFromPhone({
        position: wgs84(lat, lng),
        time: startAt + Math.round(seconds * 1000),
        accuracy: poor ?? accuracy,
        speed: Math.max(0, speed + (chance() - 0.5) * 0.4),
        heading: speed > 0.5 ? (heading + 360) % 360 : undefined,
      }),
    )
  }

  for (const { minutes, speed, bend = 0, hidden, accuracy } of legs) {
    const end = seconds + minutes * 60
    for (; seconds < end; seconds++) {
      heading += bend * Math.sign(Math.sin(seconds / 40)) * (0.5 + chance())
      east += speed * Math.sin((heading * Math.PI) / 180)
      north += speed * Math.cos((heading * Math.PI) / 180)
      distance += speed
      if (seconds < nextFix) continue
      nextFix = seconds + (chance() < 0.88 ? 3 : 2)
      if (!hidden) measure(speed, accuracy)
    }
  }
  return { fixes, distance }
}
