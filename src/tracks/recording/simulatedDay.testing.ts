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
  /** Metres, by which the sea moves the boat to and fro. */
  swell?: number
  /** Under a roof positions leap about, and are wrong by more than the phone says. */
  indoors?: boolean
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
/** Seconds from one wave to the next. */
const wave = 7.3

/** To the east and to the north. */
type Vector = readonly [number, number]
const towards = (degrees: number, length: number): Vector => [
  length * Math.sin((degrees * Math.PI) / 180),
  length * Math.cos((degrees * Math.PI) / 180),
]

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
  const nowhere: Vector = [0, 0]
  let leap = { fixes: 0, to: nowhere }
  let roof = nowhere

  const wander = (phase: number, other: number) =>
    2.4 * Math.sin((seconds / 119 + phase) * 2 * Math.PI) +
    1.4 * Math.sin((seconds / 67 + other) * 2 * Math.PI) +
    (chance() - 0.5) * 0.6

  const measure = ({ speed, accuracy, swell = 0, indoors = false }: Leg) => {
    if (leap.fixes > 0) leap.fixes--
    else if (chance() < 0.003) {
      const to = towards(chance() * 360, 40 + chance() * 1500)
      leap = { fixes: Math.floor(chance() * 5), to }
    } else leap = { fixes: 0, to: nowhere }
    if (!indoors) roof = nowhere
    else if (chance() < 0.04) roof = towards(chance() * 360, chance() * 40)

    const error = (accuracy ?? usualAccuracy) / usualAccuracy
    const phase = (seconds / wave) * 2 * Math.PI
    const x = east + error * wander(phases[0], phases[1]) + leap.to[0] + roof[0] + swell * Math.sin(phase)
    const y = north + error * wander(phases[2], phases[3]) + leap.to[1] + roof[1]
    const position = wgs84(
      24.4 + y / metresPerDegree,
      118.1 + x / (metresPerDegree * Math.cos((24.4 * Math.PI) / 180)),
    )
    // The phone's own speed is also that of the sea.
    const [eastward, northward] = towards(heading, speed)
    const rocked = eastward + swell * Math.cos(phase) * ((2 * Math.PI) / wave)
    const moves = Math.hypot(rocked, northward)
    fixes.push(
      fixFromPhone({
        position,
        time: startAt + Math.round(seconds * 1000),
        accuracy: accuracy ?? 3.5 + chance() * 5,
        speed: Math.max(0, moves + (chance() - 0.5) * (indoors ? 2 : 0.4)),
        heading: moves > 0.5 ? ((Math.atan2(rocked, northward) * 180) / Math.PI + 360) % 360 : undefined,
      }),
    )
  }

  for (const leg of legs) {
    const { minutes, speed, bend = 0, hidden } = leg
    const end = seconds + minutes * 60
    for (; seconds < end; seconds++) {
      heading += bend * Math.sign(Math.sin(seconds / 40)) * (0.5 + chance())
      const [eastward, northward] = towards(heading, speed)
      east += eastward
      north += northward
      distance += speed
      if (seconds < nextFix) continue
      nextFix = seconds + (chance() < 0.88 ? 3 : 2)
      if (!hidden) measure(leg)
    }
  }
  return { fixes, distance }
}
