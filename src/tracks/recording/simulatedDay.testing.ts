import { wgs84 } from '../../base/coordinates'
import { fixFromPhone, type LocationFix } from '../../location/locationFix'
import { metresPerDegree, radians } from '../../shared/distance'
import { length, scaled, sum, towards, type Vector } from './vectors'

export interface Leg {
  minutes: number
  /** Metres a second. */
  speed: number
  /** How many degrees the way bends in a second, to one side and then to the other. */
  bend?: number
  /** Seconds after which it bends to the other side; some 125 unless told otherwise. */
  turn?: number
  /** The phone measures nothing: there is no sky, or it sleeps. */
  hidden?: boolean
  /** What stands between the phone and the satellites; nothing unless told otherwise. */
  under?: keyof typeof skies
  /** Metres, by which all positions are wrong: somebody jams the satellites, or the networks around were moved. */
  elsewhere?: number
  /** Metres, by which the sea moves the boat to and fro. */
  swell?: number
  /** Metres between two places where the networks around put a phone in turn, for some minutes each. */
  flips?: number
}

/** How much of its speed a phone tells: some say that they stand, always or as long as they are slow, and some say nothing. */
export type Telling = 'speed' | 'no slow speed' | 'only 0' | 'no speed'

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

/** Seconds from one wave to the next. */
const wave = 7.3

interface Sky {
  /** Metres by which positions are usually wrong to each side: an error that lasts a minute, and one that lasts seconds. */
  slow: number
  quick: number
  /** Metres a second by which the phone's speed is usually wrong to each side. */
  speed: number
  /** Metres by which the phone says that it may be wrong; more for a while, and then less. */
  accuracy: readonly [least: number, most: number]
  /** How many of a hundred positions come from the networks around: they tell no speed, and are wrong by far. */
  guessed: number
}

const skies = {
  nothing: { slow: 2, quick: 0.3, speed: 0.1, accuracy: [3.5, 8.5], guessed: 0 },
  aCabin: { slow: 7, quick: 1, speed: 0.2, accuracy: [20, 24], guessed: 0 },
  trees: { slow: 7, quick: 2.5, speed: 0.3, accuracy: [6, 30], guessed: 1 },
  cliffs: { slow: 18, quick: 8, speed: 0.6, accuracy: [8, 50], guessed: 3 },
  aRoof: { slow: 12, quick: 3, speed: 0.4, accuracy: [14, 18], guessed: 1 },
} satisfies Record<string, Sky>

interface Errors {
  slow: Vector
  quick: Vector
  speed: Vector
  /** How poor the signal is by now. */
  doubt: number
}

/** Errors that are usually as large as 1, come and go, and last for some seconds or a minute. Gives those of each second. */
function errorsBy(normal: () => number): () => Errors {
  const lasting = (duration: number) => {
    const kept = Math.exp(-1 / duration)
    let error = normal()
    return () => {
      error = error * kept + normal() * Math.sqrt(1 - kept * kept)
      return error
    }
  }
  const toBothSides = (duration: number) => {
    const [east, north] = [lasting(duration), lasting(duration)]
    return (): Vector => [east(), north()]
  }
  const [slow, quick, speed, doubt] = [toBothSides(60), toBothSides(3), toBothSides(3), lasting(40)]
  return () => ({ slow: slow(), quick: quick(), speed: speed(), doubt: doubt() })
}

/** From 0 to 1. */
const partOf = (error: number) => 1 / (1 + Math.exp(-1.5 * error))

/**
 * What a phone measures on such a day, for tests. Its errors last for a while, also at rest; and now and then a few
 * positions in a row are wrong by up to 1.5 km.
 */
export function simulatedDay(legs = fishingTrip, seed = 1, tells: Telling = 'speed') {
  const chance = figures(seed)
  const normal = () => Math.sqrt(-2 * Math.log(1 - chance())) * Math.cos(2 * Math.PI * chance())
  const nextErrors = errorsBy(normal)
  const fixes: LocationFix[] = []
  let [east, north, heading, seconds, distance] = [0, 0, 60, 0, 0]
  let nextFix = 0
  const nowhere: Vector = [0, 0]
  let leap = { fixes: 0, to: nowhere }

  let isFlipped = false

  const measure = (leg: Leg, errors: Errors) => {
    const { speed, under = 'nothing', swell = 0, elsewhere = 0, flips = 0 } = leg
    if (flips > 0 && chance() < 0.01) isFlipped = !isFlipped
    if (leap.fixes > 0) leap.fixes--
    else if (chance() < 0.003) {
      const to = towards(chance() * 360, 40 + chance() * 1500)
      leap = { fixes: Math.floor(chance() * 5), to }
    } else leap = { fixes: 0, to: nowhere }
    const sky: Sky = skies[under]
    const isGuessed = flips > 0 || chance() * 100 < sky.guessed
    const poor = isGuessed ? 2 : 0.5 + partOf(errors.doubt)
    const error = sum(scaled(errors.slow, poor * sky.slow), scaled(errors.quick, poor * sky.quick))
    const phase = (seconds / wave) * 2 * Math.PI
    const flip = isFlipped ? flips : 0
    const [x, y] = sum([east + elsewhere + flip + swell * Math.sin(phase), north], sum(error, leap.to))
    const position = wgs84(
      24.4 + y / metresPerDegree,
      118.1 + x / (metresPerDegree * Math.cos(radians(24.4))),
    )
    // The phone's own speed is also that of the sea.
    const rocked: Vector = [swell * Math.cos(phase) * ((2 * Math.PI) / wave), 0]
    const velocity = sum(sum(towards(heading, speed), rocked), scaled(errors.speed, sky.speed))
    const moves = length(velocity)
    const told = tells === 'only 0' || (tells === 'no slow speed' && moves < 1.2) ? 0 : moves
    const isTold = tells !== 'no speed' && !isGuessed
    const [least, most] = isGuessed ? [20, 59] : sky.accuracy
    fixes.push(
      fixFromPhone({
        position,
        time: startAt + Math.round(seconds * 1000),
        accuracy: least + (most - least) * partOf(errors.doubt + normal()),
        speed: isTold ? told : undefined,
        heading: isTold && told > 0.5 ? ((Math.atan2(...velocity) * 180) / Math.PI + 360) % 360 : undefined,
      }),
    )
  }

  for (const leg of legs) {
    const { minutes, speed, bend = 0, turn = 40 * Math.PI, hidden } = leg
    const end = seconds + minutes * 60
    for (; seconds < end; seconds++) {
      heading += bend * Math.sign(Math.sin((seconds / turn) * Math.PI)) * (0.5 + chance())
      const [eastward, northward] = towards(heading, speed)
      east += eastward
      north += northward
      distance += speed
      const errors = nextErrors()
      if (seconds < nextFix) continue
      nextFix = seconds + (chance() < 0.88 ? 3 : 2)
      if (!hidden) measure(leg, errors)
    }
  }
  return { fixes, distance }
}
