/*
 * Runs the recorder against a phone that exists only in memory, whose clock, place and storage the
 * tests control. Simulated days check the recorded distance against the true one; the other tests
 * walk a straight line north and look at restarts, pauses, stray fixes, bursts and failing
 * storage. Assertions mostly read what was stored rather than what the recorder holds, because a
 * restart has nothing else to go on. Samples carry their own times, so hours pass without any
 * waiting.
 */
import { beforeAll, expect, test } from 'vitest'
import type { TrackPoint } from '../../objects/tracks/trackPoint'
import type { TrackSession } from '../../objects/tracks/trackSession'
import { totalsOf } from '../../objects/tracks/trackTotals'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { type Leg, simulatedDay, type Telling } from './simulatedDay.testing'
import { TrackRecorder } from './TrackRecorder'
import { sampleFrom, type TrackSample } from './trackSample'

beforeAll(() => openPreferences(memoryStorage()))

/**
 * Degrees of latitude in one metre. It is applied to latitude alone, since longitude would need
 * another factor; 300 metres north come to about 0.0027 degrees.
 */
const metre = 1 / 111_195

/** A phone whose clock and place the test sets. Places are metres north of where it starts. */
class Phone {
  /**
   * Built from local parts, so the title of the track reads 04:10 in whatever time zone the tests
   * run. Months count from zero: 4 is May.
   */
  now = new Date(2026, 4, 1, 4, 10).getTime()
  full = false
  /**
   * Both maps outlive the recorder. A restart replaces only the recorder, which then has to find
   * its track in them.
   */
  readonly sessions = new Map<string, TrackSession>()
  readonly points = new Map<string, TrackPoint>()
  recorder!: TrackRecorder

  constructor() {
    this.open()
  }

  private open() {
    const { sessions, points } = this
    // Throws before either map is touched, which keeps the keeper's promise to store the track
    // with its points or nothing.
    const save = async (session: TrackSession, all: readonly TrackPoint[], from: number) => {
      if (this.full) throw new Error('QuotaExceededError')
      sessions.set(session.id, session)
      // Points below `from` are skipped, and one that is there already is replaced under its id. A
      // map keeps a replaced entry in its old place, so the points stay in the order of their
      // numbers, on which the recorder relies when it takes the last one.
      for (const point of all) if (point.seq >= from) points.set(point.id, point)
    }
    const keeper = {
      find: (id: string) => sessions.get(id),
      list: async () => [...sessions.values()],
      pointsOf: async (id: string) => [...points.values()].filter(({ sessionId }) => sessionId === id),
      save,
    }
    this.recorder = new TrackRecorder(keeper)
  }

  /**
   * Read anew at each call. Sessions are replaced and not altered, so one that a test took earlier
   * still shows the older state.
   */
  get track() {
    const [session] = [...this.sessions.values()]
    return { session: session!, points: [...this.points.values()] }
  }

  private sample(north: number, accuracyMeters: number, speedMps?: number): TrackSample {
    return { lat: 24.4 + north * metre, lon: 118.1, sampledAt: this.now, accuracyMeters, speedMps }
  }

  async begin({ at = 0, accuracy = 5 } = {}) {
    await this.recorder.start(this.sample(at, accuracy))
  }

  /**
   * The clock moves and the sample is made before anything is awaited. Calls that aren't awaited
   * therefore still get times of their own, in order. Resolves to whether the sample became a
   * point.
   */
  async measure(
    seconds: number,
    north: number,
    { accuracy = 5, speed }: { accuracy?: number; speed?: number } = {},
  ) {
    this.now += seconds * 1000
    return this.recorder.add(this.sample(north, accuracy, speed))
  }

  /**
   * Four metres in three seconds are 1.33 metres a second. `from` itself is not measured: from 0
   * to 100 there are 25 fixes, the first at 4, and 75 seconds pass.
   */
  async walk(from: number, to: number) {
    for (let north = from + 4; north <= to; north += 4) await this.measure(3, north, { speed: 1.33 })
  }

  /** The app was ended, and has been away for so many seconds. */
  async restart(seconds: number, over?: number) {
    this.now += seconds * 1000
    this.open()
    return this.recorder.restore(over)
  }
}

/**
 * Of these 703 minutes 565 are spent at speed 0, so swaying that was counted as way would soon
 * show in the total.
 */
const withoutCar: readonly Leg[] = [
  { minutes: 20, speed: 1.3, bend: 3 },
  { minutes: 190, speed: 0 },
  { minutes: 40, speed: 6, bend: 1 },
  { minutes: 35, speed: 1.8, bend: 2 },
  { minutes: 275, speed: 0 },
  { minutes: 43, speed: 1.2, bend: 4 },
  { minutes: 100, speed: 0 },
]

const inCabin: readonly Leg[] = [
  { minutes: 30, speed: 6.4, bend: 1, under: 'aCabin' },
  { minutes: 240, speed: 0, under: 'aCabin' },
  { minutes: 60, speed: 2.2, bend: 5, turn: 300, under: 'aCabin' },
]

const onTheSea: readonly Leg[] = [
  { minutes: 40, speed: 6, bend: 0.5, swell: 0.6 },
  { minutes: 180, speed: 0, swell: 1.5 },
  { minutes: 60, speed: 0, under: 'aRoof' },
  { minutes: 60, speed: 0.5, bend: 0.5, swell: 1 },
  { minutes: 45, speed: 6, bend: 0.5, swell: 0.6 },
]

const inTheHills: readonly Leg[] = [
  { minutes: 30, speed: 9, bend: 8, turn: 15, under: 'trees' },
  { minutes: 20, speed: 8, bend: 36, turn: 5 },
  { minutes: 20, speed: 11, bend: 4, turn: 20, under: 'cliffs' },
  { minutes: 120, speed: 0, under: 'cliffs' },
]

/**
 * Serves two cases: with the usual telling the error may be 0.03 of the way, and 0.08 where slow
 * speeds are told as 0.
 */
const inTheWoods: readonly Leg[] = [
  { minutes: 60, speed: 1.2, bend: 4, turn: 30, under: 'trees' },
  { minutes: 30, speed: 0, under: 'trees' },
]

const jammed: readonly Leg[] = [
  { minutes: 30, speed: 6, bend: 1 },
  { minutes: 1, speed: 6, elsewhere: 300_000 },
  { minutes: 60, speed: 0 },
  { minutes: 20, speed: 0, elsewhere: 11_000 },
  { minutes: 30, speed: 6, bend: 1 },
]

const ride: readonly Leg[] = [
  { minutes: 5, speed: 0 },
  { minutes: 40, speed: 6.5, bend: 4 },
]

const inATent: readonly Leg[] = [
  { minutes: 60, speed: 1.2, bend: 3 },
  { minutes: 480, speed: 0, flips: 250 },
]

/** The error may be such a part of the way. */
test.each<[string, number, (readonly Leg[])?, Telling?]>([
  ['with a drive, a tunnel and a motorway', 0.005],
  ['with all that, by a phone that tells no speed,', 0.005, undefined, 'no speed'],
  ['on foot and in a boat', 0.01, withoutCar],
  ['at anchor and adrift in a swell, with lunch under a roof', 0.01, onTheSea],
  ['in a chair', 0, [{ minutes: 240, speed: 0 }]],
  ['in a cabin, at last in circles', 0.01, inCabin],
  ['on winding roads under trees and cliffs', 0.02, inTheHills],
  ['on foot under trees', 0.03, inTheWoods],
  ['on foot under trees, by a phone that says 0 when it is slow,', 0.08, inTheWoods, 'no slow speed'],
  // At each moment the phone's speed is wrong by half.
  ['on foot in a gorge', 0.08, [{ minutes: 60, speed: 1.2, bend: 3, turn: 30, under: 'cliffs' }]],
  ['with a jammed signal', 0.01, jammed],
  ['on a bicycle, by a phone that always says 0,', 0.03, ride, 'only 0'],
  ['in a tent, where the networks around put the phone here and there,', 0.1, inATent],
])('a day %s gives the true distance, however the phone errs', async (_, tolerance, legs, tells) => {
  // The same day with four different seeds, each on a fresh phone, so that a pass doesn't hang on
  // one lucky course of errors.
  for (const seed of [1, 2, 3, 4]) {
    const { fixes, distance } = simulatedDay(legs, seed, tells)
    const phone = new Phone()
    const [first, ...others] = fixes.map(fix => sampleFrom(fix, fix.timestamp!))
    await phone.recorder.start(first!)
    for (const sample of others) await phone.recorder.add(sample)
    const { session, points } = phone.track
    const error = Math.abs(session.distanceMeters - distance)
    // Where the tolerance is 0, as in the chair, not even a centimetre may be added.
    expect(error, `seed ${seed}: ${session.distanceMeters / distance}`).toBeLessThanOrEqual(
      distance * tolerance,
    )
    // Totals are mostly carried on from point to point. Here they must equal those worked out
    // afresh from all stored points.
    expect(session).toMatchObject({ ...totalsOf(points), pointCount: points.length })
    // Numbers run from 1 without gaps or repeats, even where earlier points were stored again as
    // mistakes.
    expect(points.map(({ seq }) => seq)).toEqual(points.map((_, index) => index + 1))
  }
})

test('after a restart the track goes on with the next point, recording or paused as it was', async () => {
  const phone = new Phone()
  await phone.begin()
  await phone.walk(0, 100)
  const { pointCount } = phone.track.session
  expect(await phone.restart(600)).toMatchObject({ status: 'recording', title: '轨迹 05-01 04:10' })
  await phone.walk(100, 204)
  const { session, points } = phone.track
  expect(points.map(({ seq }) => seq)).toEqual(points.map((_, index) => index + 1))
  expect(session.pointCount).toBeGreaterThan(pointCount)
  // A precision of -1 allows a difference of less than 5 metres; 0 allows half a metre, and 1
  // allows 0.05.
  expect(session.distanceMeters).toBeCloseTo(204, -1)

  const active = phone.recorder.activeAt(phone.now)
  expect(await phone.recorder.pause(phone.now)).toBe(true)
  // A second pause finds the track no longer recording, so it changes nothing and says so.
  expect(await phone.recorder.pause(phone.now)).toBe(false)
  expect(await phone.restart(3600)).toMatchObject({ status: 'paused' })
  // This comes 3603 seconds after the pause began, far beyond the 20 seconds in which a fix may
  // still end the way.
  expect(await phone.measure(3, 300)).toBe(false)
  expect(phone.recorder.activeAt(phone.now)).toBe(active)
  expect(await phone.recorder.resume(phone.now)).toBe(true)
  phone.now += 5000
  // The pause lasted 3600 seconds for the restart and 3 for the rejected fix, hence 3,603,000
  // milliseconds. Only the 5 seconds after going on add to the active time.
  expect(await phone.recorder.end(phone.now)).toMatchObject({
    status: 'completed',
    activeDurationMs: active + 5000,
    avgSpeedMps: phone.track.session.distanceMeters / (active / 1000 + 5),
    pausedDurationMs: 3_603_000,
  })
  expect(await phone.recorder.end(phone.now)).toBeUndefined()
  expect(await phone.restart(60)).toBeUndefined()
})

test('a track that is ended in a pause ends where the pause began', async () => {
  const phone = new Phone()
  await phone.begin()
  await phone.walk(0, 100)
  const pausedAt = phone.now
  await phone.recorder.pause(phone.now)
  await phone.restart(12 * 3600)
  // The end falls back to the start of the pause, so the twelve hours count neither as active nor
  // as paused.
  expect(await phone.recorder.end(phone.now)).toMatchObject({
    endAt: pausedAt,
    activeDurationMs: pausedAt - phone.track.session.startAt,
    pausedDurationMs: 0,
  })
})

test('a track whose user was signed out before the app started again has ended with its last point', async () => {
  const phone = new Phone()
  await phone.begin()
  await phone.walk(0, 100)
  const endAt = phone.track.points.at(-1)!.sampledAt
  // The argument is worked out before `restart` moves the clock, so it lies one millisecond after
  // the last fix. No point is that late, and the track is closed instead of taken up.
  expect(await phone.restart(3600, phone.now + 1)).toBeUndefined()
  expect(phone.track.session).toMatchObject({ status: 'completed', endAt })
})

test('a track that another phone records is not taken up here', async () => {
  const phone = new Phone()
  await phone.begin()
  const { session } = phone.track
  // Changed in storage before the restart, because the new recorder picks its track from the
  // stored list.
  phone.sessions.set(session.id, { ...session, syncMeta: { ...session.syncMeta, deviceId: 'another' } })
  expect(await phone.restart(1)).toBeUndefined()
})

test('a first fix that was far off does not become the start of the track', async () => {
  const phone = new Phone()
  await phone.begin({ at: 300, accuracy: 40 })
  await phone.walk(0, 104)
  const { session, points } = phone.track
  // The start moves to the second fix of the walk, at 8 metres, which leaves 104 - 8 = 96 metres.
  // The false first point stays stored but loses its part in the way, the box and the key points.
  expect(session.startLat).toBeCloseTo(24.4 + 8 * metre, 6)
  expect(session.bboxMaxLat).toBeLessThan(24.4 + 105 * metre)
  expect(session.distanceMeters).toBeCloseTo(96, -1)
  expect(points[0]).toMatchObject({ qualityFlag: 'low_accuracy', isKeyPoint: false })

  // The phone was sure of it, but all that follows says otherwise.
  const sure = new Phone()
  await sure.begin({ at: 300 })
  await sure.walk(0, 104)
  expect(sure.track.session.distanceMeters).toBeCloseTo(96, -1)
})

test('a phone that sleeps but for some seconds every ten minutes loses nothing of the way', async () => {
  const phone = new Phone()
  await phone.begin()
  let north = 0
  for (let look = 0; look < 4; look++) {
    // In 600 seconds 780 metres are made, 1.3 metres a second, though each fix tells a speed of 0.
    // Four such stretches give 3120 metres. In the third, the first fix lies 400 metres too far,
    // and the three after it must undo that.
    north += 780
    // Whoever looks at his phone stands. Once it is thrown off at first.
    await phone.measure(600, look === 2 ? north + 400 : north, { speed: 0 })
    for (let fix = 0; fix < 3; fix++) await phone.measure(3, north, { speed: 0 })
  }
  const { session, points } = phone.track
  expect(session.distanceMeters).toBeCloseTo(3120, -1)
  expect([session.startLat, points[0]!.isKeyPoint]).toEqual([24.4, true])
})

test('the way made during a pause does not count', async () => {
  const phone = new Phone()
  await phone.begin()
  await phone.walk(0, 780)
  await phone.recorder.pause(phone.now)
  phone.now += 900_000
  await phone.recorder.resume(phone.now)
  // The app ends before anything is measured.
  await phone.restart(5)
  // The track stood at 780 metres, so 11,700 were made in the pause. The number at which the new
  // piece starts is stored when the track goes on; that is why this point begins afresh with
  // distance 0, even after a restart with nothing measured in between.
  await phone.measure(1, 12_480, { speed: 1.3 })
  const goesOn = { isKeyPoint: true, distanceFromPrevMeters: 0, durationFromPrevMs: 0 }
  expect(phone.track.points.at(-1)).toMatchObject(goesOn)
  await phone.walk(12_480, 13_260)
  const { session, points } = phone.track
  // Two walks of 780 metres; a ratio within 0.05 leaves 78 metres for errors, far less than the
  // jump.
  expect(session.distanceMeters / 1560).toBeCloseTo(1, 1)
  expect(session.maxSpeedMps).toBeLessThan(1.5)
  expect(session.avgSpeedMps).toBeCloseTo(1.3, 1)
  expect(points.filter(({ isKeyPoint }) => isKeyPoint)).toHaveLength(2)
})

// The last two numbers are steps of 3 seconds at 4 metres a second. With told speeds, 6 seconds
// must not count as the greatest speed and 18 must; from positions alone it is 15 and 42.
test.each([
  ['that tells its speed', true, 2, 6],
  ['that tells only positions', false, 5, 14],
])('the greatest speed of a phone %s is one that was held', async (_, tells, moment, run) => {
  const phone = new Phone()
  await phone.begin()
  let north = 0
  const go = async (steps: number, speed: number) => {
    for (let step = 0; step < steps; step++) {
      north += 3 * speed
      await phone.measure(3, north, tells ? { speed } : {})
    }
    return phone.track.session.maxSpeedMps
  }
  await go(40, 1.3)
  expect(await go(moment, 4)).toBeLessThan(2)
  // Slow again for two minutes, so that the short burst and the long run can't add up to one.
  await go(40, 1.3)
  expect(await go(run, 4)).toBeCloseTo(4, 1)
})

test('a pause in the middle of a step counts what was made of it, and no swaying at rest', async () => {
  const phone = new Phone()
  await phone.begin()
  await phone.walk(0, 20)
  expect(phone.recorder.here).toMatchObject({ sampledAt: phone.now })
  await phone.recorder.pause(phone.now)
  expect(phone.track.session.distanceMeters).toBeCloseTo(20, 0)
  expect(phone.recorder.here).toBeUndefined()
  await phone.recorder.resume(phone.now)
  // Ten fixes go to and fro between 20 and 23 metres. Counted as way, their nine moves would add
  // 27 metres.
  for (let fix = 0; fix < 10; fix++) await phone.measure(3, 20 + 3 * (fix % 2), { speed: 0 })
  await phone.recorder.pause(phone.now)
  expect(phone.track.session.distanceMeters).toBeCloseTo(20, 0)
})

test('positions that come in a burst are all kept, and those from before a pause or after it end the way', async () => {
  const phone = new Phone()
  await phone.begin()
  // Not awaited, so all four are handed over while the first may still be being stored. With the
  // start they make the five points expected below.
  const burst = [12, 24, 36, 48].map(north => phone.measure(3, north, { speed: 4 }))
  // The phone has slept since, and tells where it is a moment after the pause.
  phone.now += 60_000
  const pausedAt = phone.now
  await Promise.all([...burst, phone.recorder.pause(pausedAt)])
  expect(phone.track.session).toMatchObject({ status: 'paused', pointCount: 5 })
  // Fifteen seconds after the pause is within the 20 allowed, so the fix ends the way but gets the
  // time of the pause. The next comes after 30 seconds and is refused.
  expect(await phone.measure(15, 90)).toBe(true)
  expect(phone.track.points.at(-1)).toMatchObject({ sampledAt: pausedAt })
  expect(await phone.measure(15, 500)).toBe(false)
  expect(phone.track.session.distanceMeters).toBeCloseTo(90, 0)
})

test('what cannot be stored has not happened, and can be tried again', async () => {
  const phone = new Phone()
  phone.full = true
  await expect(phone.begin()).rejects.toThrow('QuotaExceeded')
  // The recorder looks its track up in storage, where nothing arrived.
  expect(phone.recorder.session).toBeUndefined()
  phone.full = false
  await phone.begin()
  await phone.walk(0, 40)
  phone.full = true
  await expect(phone.measure(3, 48, { speed: 1.3 })).rejects.toThrow()
  await expect(phone.recorder.pause(phone.now)).rejects.toThrow()
  expect(phone.recorder.session?.status).toBe('recording')
  phone.full = false
  // The failed try left no trace in the track, so the same place is taken now and its 8 metres
  // count once.
  expect(await phone.measure(3, 48, { speed: 1.3 })).toBe(true)
  expect(phone.track.session.distanceMeters).toBeCloseTo(48, 0)
})

test('folder and sync state that are set elsewhere survive the next fix', async () => {
  const phone = new Phone()
  await phone.begin()
  const { session } = phone.track
  // Written past the recorder, as other parts of the app do. Each step starts from the stored
  // session, and so carries these fields along.
  phone.sessions.set(session.id, { ...session, folderId: 'other', remoteId: 'r1' })
  await phone.walk(0, 40)
  expect(phone.track.session).toMatchObject({ folderId: 'other', remoteId: 'r1' })
  // The four sides of the box are reported as the one field `bbox`.
  expect(phone.track.session.syncMeta.dirtyFields).toEqual(
    expect.arrayContaining(['distanceMeters', 'bbox', 'updatedAt']),
  )
})
