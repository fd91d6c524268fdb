/*
 * Builds tracks from legs of hours and speed, and checks where `findForgottenEnd` sees the end of
 * a trip, or that it sees none. `track` turns the legs into points whose times, distances and
 * flags agree with one another, since the search compares all of these. The last test goes through
 * `askForForgottenEnd` with a mocked dialog and preferences in memory, where the user's answer is
 * kept between calls.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { hourMs, minuteMs } from '../../base/chinaTime'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { readTrackPoint, type TrackPoint } from '../trackPoint'
import { askForForgottenEnd } from './endQuestions'
import { findForgottenEnd } from './forgottenEnd'

/**
 * Vitest moves `vi.mock` above the imports, so its factory can only use a mock that is hoisted as
 * well.
 */
const askYesOrNo = vi.hoisted(() => vi.fn<() => Promise<boolean | undefined>>())
vi.mock('../../common/popups/dialogs', () => ({ askYesOrNo }))
beforeAll(() => openPreferences(memoryStorage()))

const startAt = Date.parse('2026-05-01T06:00:00+08:00')

interface Leg {
  hours: number
  /** Kilometres an hour; 0 is a rest. */
  speed: number
  /** The phone is off or asleep. */
  off?: boolean
}

/** A point each minute, but for a phone that is off: that tells where it is afterwards. */
function track(...legs: Leg[]): TrackPoint[] {
  // The only key point. It puts the earliest end at 30 minutes after the start, unless a silence
  // is both far and a night long.
  const points = [pointAt(startAt, 0, 0, true)]
  let time = startAt
  for (const { hours, speed, off = false } of legs) {
    const pause = off ? hours * hourMs : minuteMs
    const metres = (speed * 1000 * pause) / hourMs
    // A leg is rounded up to whole pauses: 0.62 hours are 37.2 minutes and give 38 points. A leg
    // with the phone off gives one point that bears its whole distance.
    for (const end = time + hours * hourMs; time < end; ) {
      time += pause
      const last = points.findLast(({ qualityFlag }) => qualityFlag === 'valid')!
      points.push(pointAt(time, metres, time - last.sampledAt, false, last.cumulativeDistanceMeters + metres))
    }
  }
  return points
}

const pointAt = (
  sampledAt: number,
  metres: number,
  durationFromPrevMs: number,
  isKeyPoint: boolean,
  cumulativeDistanceMeters = 0,
) =>
  readTrackPoint({
    sessionId: 'track',
    seq: 1,
    sampledAt,
    lat: 24.4 + cumulativeDistanceMeters / 111_195,
    lon: 118.1,
    isKeyPoint,
    distanceFromPrevMeters: metres,
    durationFromPrevMs,
    cumulativeDistanceMeters,
    qualityFlag: metres > 0 || isKeyPoint ? 'valid' : 'stationary_filtered',
  })!

/**
 * 42 km in 6 hours, so an end right after it is expected at 6. Its rest of 4 hours is too short
 * for a night.
 */
const boat: Leg[] = [
  { hours: 1, speed: 22 },
  { hours: 4, speed: 0 },
  { hours: 1, speed: 20 },
]
const after = (hours: number) => startAt + hours * hourMs

// Legs after the trip, hours until the end, kilometres since then, and another trip if need be.
// Seven silent hours at 12 km/h lead 84 km away, more than the 42 before, so the silence counts.
// Two hours at 77 km/h are too short a silence, and are found as a drive.
test.each<[string, Leg[], number, number, Leg[]?]>([
  [
    'the battery is empty at sea, and the phone is on again at home',
    [{ hours: 7, speed: 12, off: true }],
    6,
    84,
  ],
  [
    'the phone sleeps in the car',
    [
      { hours: 2, speed: 77, off: true },
      { hours: 0.2, speed: 3 },
    ],
    6,
    155,
  ],
  [
    'the phone measures the drive, too',
    [
      { hours: 0.4, speed: 0 },
      { hours: 1, speed: 60 },
      { hours: 3, speed: 0 },
    ],
    6.4,
    60,
  ],
  [
    'the car waits at the quay',
    [
      { hours: 0.1, speed: 30 },
      { hours: 1, speed: 60 },
    ],
    6,
    63,
  ],
  [
    'an angler who walked along the shore goes home by an electric bicycle',
    [
      { hours: 0.5, speed: 20 },
      { hours: 0.2, speed: 0 },
    ],
    3,
    10,
    [{ hours: 3, speed: 4 }],
  ],
  [
    'the phone freezes after 37 minutes, and wakes 10 km away',
    [
      { hours: 0.4, speed: 25, off: true },
      { hours: 0.2, speed: 4 },
      { hours: 0.2, speed: 0 },
    ],
    0.62,
    11,
    [{ hours: 0.62, speed: 4 }],
  ],
  [
    'the frost empties the battery on the way there, and the phone is on again at home',
    [{ hours: 14, speed: 0.4, off: true }],
    0.2,
    5.6,
    [{ hours: 0.2, speed: 4 }],
  ],
  ['the phone rests for a night', [{ hours: 9, speed: 0 }], 6, 0],
  [
    'the phone is off for a night',
    [
      { hours: 0.5, speed: 0 },
      { hours: 9, speed: 0.01, off: true },
    ],
    6.5,
    0,
  ],
])('a track seems forgotten when %s', (_, legs, hours, kilometres, trip = boat) => {
  const end = findForgottenEnd(track(...trip, ...legs))
  // There is a point each minute.
  expect(Math.abs(end!.at - after(hours))).toBeLessThanOrEqual(minuteMs)
  // A precision of -0.5 allows about 1.6 km either way.
  expect(end!.metres / 1000).toBeCloseTo(kilometres, -0.5)
})

// The silence of 3 hours is long enough, but its 18 km are less than the 66 before it.
test.each<[string, Leg[]]>([
  [
    'a phone that sleeps on the boat now and then',
    [
      { hours: 2, speed: 12, off: true },
      { hours: 3, speed: 6, off: true },
    ],
  ],
  [
    'a long rest at the last place',
    [
      { hours: 5, speed: 0 },
      { hours: 0.5, speed: 20 },
    ],
  ],
])('%s has forgotten nothing', (_, legs) => expect(findForgottenEnd(track(...boat, ...legs))).toBeUndefined())

test('a phone that never sleeps was off when it is silent, and somewhere else afterwards', () => {
  // 90 silent minutes are too few for a phone that sleeps, which needs 3 hours; one that never
  // sleeps needs 30 minutes and 3 km, and this leads 13.5 km away.
  const home = track(...boat, { hours: 1.5, speed: 9, off: true }, { hours: 1, speed: 0 })
  expect(findForgottenEnd(home)).toBeUndefined()
  expect(findForgottenEnd(home, 0, false)).toMatchObject({ at: after(6), by: 'silence' })
  // Long enough at 30 minutes, but 2 km are too near.
  const newBattery = track(...boat, { hours: 0.5, speed: 4, off: true }, { hours: 1, speed: 6 })
  expect(findForgottenEnd(newBattery, 0, false)).toBeUndefined()
})

test('a drive to the water, a phone that is locked at the start, a faster boat after a slow one, and a dash to another ground are parts of a trip', () => {
  // In the second trip the silence begins after 6 minutes, before the earliest end, and is shorter
  // than a night. In the last, 45 km/h is fast enough for a drive, but 8 km follow slowly, more
  // than the walk home of 1 km.
  const trips: Leg[][] = [
    [
      { hours: 1, speed: 70 },
      { hours: 0.2, speed: 0 },
      ...boat,
      { hours: 0.5, speed: 0 },
      { hours: 1, speed: 60 },
    ],
    [{ hours: 0.1, speed: 20 }, { hours: 4, speed: 15, off: true }, ...boat],
    [
      { hours: 1, speed: 6 },
      { hours: 1, speed: 0 },
      { hours: 1, speed: 30 },
    ],
    [
      { hours: 1, speed: 8 },
      { hours: 0.3, speed: 45 },
      { hours: 1, speed: 8 },
    ],
  ]
  for (const legs of trips) expect(findForgottenEnd(track(...legs))).toBeUndefined()
})

test('whoever says that the trip went on is asked no more, and whoever turns away is asked again', async () => {
  const points = track(...boat, { hours: 7, speed: 12, off: true })
  askYesOrNo.mockResolvedValueOnce(undefined).mockResolvedValue(false)
  for (const answer of [undefined, 'never', 'never'])
    expect(await askForForgottenEnd(points, '继续记录')).toBe(answer)
  // The second and third answers look alike; only the count shows that the third came from the
  // stored time, without a question.
  expect(askYesOrNo).toHaveBeenCalledTimes(2)
})
