/*
 * Tests the replay from a stored track up to the model's figures, and the preparation of its
 * points. The first tests keep a sample track in an in-memory database, open a model on it and
 * move a faked clock or the slider. The later ones build short lists of points by hand and check
 * which are kept, how pauses, distances and stays come out, and what the map's view leaves aside.
 * Closeness with a negative number of digits is meant roughly: -4 allows 5000 either way, -2
 * allows 50.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import 'fake-indexeddb/auto'
import { wgs84 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { formatStay } from '../../objects/tracks/trackFormat'
import type { TrackPoint } from '../../objects/tracks/trackPoint'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { aTrack, keepTrack, type SampleTrack } from '../sampleTracks'
import {
  despikePoints,
  playbackCumulativeDistances,
  playbackDurationMs,
  preparePlayback,
} from './playbackData'
import { linesOf } from './playbackPoint'
import { TrackPlaybackModel } from './TrackPlaybackModel'

// Fetching brings nothing and reports no failure, so what follows depends on the store alone.
vi.mock('../../objects/tracks/missingPoints', () => ({ fetchMissingPoints: async () => {} }))

/**
 * One metre as degrees of latitude. The longitude stays the same, so distances between such places
 * are simply differences of metres.
 */
const metre = 1 / 111_195
const north = (metres: number) => wgs84(24.4 + metres * metre, 118.1)

beforeAll(async () => {
  vi.stubGlobal('document', new EventTarget())
  await openPreferences(memoryStorage())
})
beforeEach(() => {
  // Fakes what ReplayClock runs on. Other timers stay real, so that waiting for the database can
  // go on.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] })
  popups.hideToast()
  // Vitest runs a returned function after the test.
  return () => vi.useRealTimers()
})

/**
 * When this returns, a track with enough points is already playing, as the model begins by itself
 * once loaded.
 */
async function open(track: SampleTrack) {
  await keepTrack(track)
  const life = new PageLife()
  const model = new TrackPlaybackModel(life, track.session.id)
  await vi.waitFor(() => expect(model.track.status).toBe('loaded'))
  return { life, model }
}

const lastOf = ({ points }: SampleTrack) => {
  // Stored points say lon where the model's position says lng.
  const { lat, lon } = points.at(-1)!
  return wgs84(lat, lon)
}

test.each([1, 2, 5])('ends on the last point with the track’s own distance at speed %d', async speed => {
  // The server may know a little more of its length than the points do.
  const track = aTrack({ distanceMeters: 2345, activeDurationMs: 600_000 })
  const { model } = await open(track)
  model.clock.setReplaySpeed(speed)
  // Half of a replay of six seconds: 3000 ms at speed 1, 600 ms at speed 5.
  vi.advanceTimersByTime(6000 / speed / 2)
  expect(model.clock.progress).toBeCloseTo(0.5, 1)
  expect(model.distanceMeters).toBeCloseTo(2345 / 2, -2)
  // The 80 ms more are two ticks of the clock, so that the last one surely lies past the end.
  vi.advanceTimersByTime(6000 / speed / 2 + 80)
  expect(model.clock).toMatchObject({ playing: false, progress: 1 })
  expect(model).toMatchObject({ distanceMeters: 2345, elapsedMs: 600_000, position: lastOf(track) })
  expect(model.time).toBe(track.session.endAt)
  expect(popups.toast?.text).toBe('轨迹回放完成')

  // At the end the same button begins from the start.
  model.togglePlayback()
  expect(model.clock).toMatchObject({ playing: true, progress: 0 })
})

test('the slider holds the replay, which then goes on as it was', async () => {
  const track = aTrack()
  const { model, life } = await open(track)
  model.scrubPlayback(0.2)
  // Time passes while the slider is held, and the progress must not move.
  vi.advanceTimersByTime(3000)
  expect(model.clock).toMatchObject({ playing: false, progress: 0.2 })
  model.endPlaybackScrub(0.5)
  expect(model.clock.playing).toBe(true)
  model.clock.pause()
  model.scrubPlayback(0.7)
  // The clock was paused before this drag, so it stays paused; 1.5 is cut to 1.
  model.endPlaybackScrub(1.5)
  expect(model.clock).toMatchObject({ playing: false, progress: 1 })
  expect(model).toMatchObject({ distanceMeters: track.session.distanceMeters, position: lastOf(track) })

  model.replayTrack()
  // Leaving the page stops the ticker. Otherwise the replay would end within these 20 seconds and
  // show its toast.
  life.end()
  vi.advanceTimersByTime(20_000)
  expect(popups.toast).toBeUndefined()
})

test('the clock shows when the user was at a place, however long the rests before it', async () => {
  const track = aTrack()
  // The second half of the points comes an hour later. That hour is part of the active duration,
  // so it is a rest and not a pause: it counts for the elapsed time and pulls the speed down.
  const [half, hour] = [Math.floor(track.points.length / 2), 3_600_000]
  const points = track.points.map((point, index) =>
    index < half ? point : { ...point, sampledAt: point.sampledAt + hour },
  )
  const { startAt, activeDurationMs } = track.session
  const session = {
    ...track.session,
    endAt: points.at(-1)!.sampledAt,
    activeDurationMs: activeDurationMs + hour,
  }
  const { model } = await open({ points, session })
  model.scrubPlayback(0.25)
  expect(model.time - startAt).toBeCloseTo(activeDurationMs / 4, -4)
  model.scrubPlayback(0.75)
  expect(model.time - startAt).toBeCloseTo((activeDurationMs * 3) / 4 + hour, -4)
  expect(model.elapsedMs).toBeCloseTo(model.time - startAt, -1)
  expect(model.speed).toBeLessThan(0.5)
})

test('a pause of an older track counts neither for the time nor for the speed', async () => {
  // Here the hour's gap is a pause: the active duration leaves it out, so elapsed time and speed
  // go on as if it weren't there.
  const [half, hour] = [300, 3_600_000]
  const { points, session } = aTrack({ id: 'paused', speed: 5, corners: [north(0), north(9000)] })
  const { activeDurationMs, startAt, endAt } = session
  const { model } = await open({
    points: points.map((point, index) =>
      index < half ? point : { ...point, sampledAt: point.sampledAt + hour },
    ),
    // The last pause was ended by the track's end.
    session: { ...session, endAt: endAt! + 2 * hour, pausedDurationMs: 2 * hour },
  })
  for (const progress of [0.2, 0.4, 0.6, 0.9, 1]) {
    model.scrubPlayback(progress)
    expect(model.elapsedMs).toBeCloseTo(activeDurationMs * progress, -4)
    expect(model.speed).toBeCloseTo(5, 1)
  }
  model.scrubPlayback(0.9)
  // One hour and not two, as the second pause comes after the last point.
  expect(model.time - startAt).toBeCloseTo(activeDurationMs * 0.9 + hour, -4)
})

test('a track of one point says so and plays nothing', async () => {
  const track = aTrack()
  // The session itself counts a single point, so there is nothing to fetch and the toast says so.
  const { model } = await open({
    ...track,
    session: { ...track.session, id: 'short', pointCount: 1 },
    points: [],
  })
  expect([model.canPlay, model.clock.playing]).toEqual([false, false])
  expect(popups.toast?.text).toBe('轨迹点不足，无法回放')
})

test('a route that comes after the user has left the page isn’t called lost', async () => {
  // The session still counts its points although none are stored, which is how a route in the
  // cloud looks.
  const { life, model } = await open({ ...aTrack({ id: 'elsewhere' }), points: [] })
  expect(model.lacksPoints).toBe(true)
  popups.hideToast()
  const fetching = model.fetchPoints()
  // The page closes while the fetch is under way. The model must then stop before it loads the
  // track anew or shows a toast.
  life.end()
  await fetching
  expect(popups.toast).toBeUndefined()
})

/**
 * Lends the fields that the tests below don't care about.
 */
const [somePoint] = aTrack().points

/** Points by their seconds, metres north and qualities. */
const measured = (...fixes: [seconds: number, metres: number, quality?: TrackPoint['qualityFlag']][]) =>
  fixes.map(([seconds, metres, qualityFlag = 'valid'], index): TrackPoint => {
    const { lat, lng: lon } = north(metres)
    const place = { lat, lon, speedMps: undefined, isKeyPoint: false }
    return { ...somePoint!, ...place, seq: index + 1, sampledAt: seconds * 1000, qualityFlag }
  })

/**
 * Starts at 0, so that a point's seconds are also its time since the start, and ends after the
 * latest point used below.
 */
const { session } = aTrack({ startAt: 0, activeDurationMs: 0, endAt: 12_000_000 })
const prepare = (points: TrackPoint[]) => preparePlayback(session, points)

test('a pause is left out, and no silence in which the phone slept', () => {
  // Eight minutes asleep on a walk, and a drive during a pause of five.
  const walk = measured([0, 0], [60, 80], [540, 700], [600, 780], [900, 12_480], [960, 12_560])
  // A key point begins a new piece. It is what tells the pause of 600 to 900 seconds from the
  // silence of 60 to 540, which counts.
  walk[4]!.isKeyPoint = true
  const recorded = { ...session, endAt: 960_000, activeDurationMs: 660_000 }
  const { points, times, distances } = preparePlayback(recorded, walk)
  // The pause adds neither its 300 seconds nor its 11,700 metres: the last point has 960 - 300 =
  // 660 seconds and 12,560 - 11,700 = 860 metres.
  expect(times.map(time => time / 1000)).toEqual([0, 60, 540, 600, 600, 660])
  expect(distances.map(metres => Math.round(metres / 10))).toEqual([0, 8, 70, 78, 78, 86])
  expect(linesOf(points).map(({ length }) => length)).toEqual([4, 2])
})

test('only good points are replayed, unless they make no way', () => {
  // The suspected jump goes and two good points are left. In the next case one good point makes no
  // way, so all three stay.
  const doubtful = measured([0, 0], [10, 900, 'jump_suspected'], [20, 20])
  expect(prepare(doubtful).points).toHaveLength(2)
  expect(prepare(measured([0, 0, 'low_accuracy'], [10, 9], [20, 20, 'low_accuracy'])).points).toHaveLength(3)
  // The length isn't in proportion: ten times the points take three times as long.
  expect([300, 1000, 3000].map(playbackDurationMs)).toEqual([6000, 9091, 18_000])
})

/** A point each minute of a stay. */
const stay = (minutes: number, from: number, metres: (minute: number) => number) =>
  measured(
    ...Array.from({ length: minutes + 1 }, (_, minute): [number, number, TrackPoint['qualityFlag']] => [
      from + 60 * minute,
      metres(minute),
      'stationary_filtered',
    ]),
  )

test('a rest of hours is one stay, however the boat swings', () => {
  // Three hours of swinging up to 30 metres to both sides of 500.
  const swinging = stay(180, 120, minute => 500 + 30 * Math.sin(minute))
  const moored = [
    ...measured([0, 0], [60, 250], [110, 480]),
    ...swinging,
    ...measured([10_990, 900], [11_100, 2000]),
  ]
  const { stops } = prepare(moored)
  // The stay begins with the point at 480 metres, which lies close enough, and ends before the one
  // at 900.
  expect(stops).toEqual([
    { position: expect.anything(), durationMs: expect.closeTo(180 * 60_000, -5), pointIndex: 2 },
  ])
  expect(stops[0]!.position.lat).toBeCloseTo(north(500).lat, 4)
})

test('a lunch is one stay, though the phone is wrong under the roof now and then', () => {
  // Every seventh fix is 90 metres off, the others within 10 metres. The strays must not cut the
  // hour into pieces.
  const lunch = stay(60, 0, minute => (minute % 7 === 6 ? 90 : 5 * (minute % 3)))
  expect(prepare([...lunch, ...measured([3700, 900], [11_000, 20_000])]).stops).toMatchObject([
    { durationMs: 60 * 60_000 },
  ])
})

test('stays on one ground are one, of others whose signs would hide one another the longest shows, and a phone that was off tells of none', () => {
  const spots = [
    ...measured([0, 0]),
    ...stay(30, 600, () => 400),
    ...stay(30, 3000, () => 560),
    ...measured([5000, 2000]),
  ]
  // Two half hours 160 metres apart become one stay. The ten minutes between them aren't added.
  expect(prepare(spots).stops).toMatchObject([{ durationMs: 60 * 60_000 }])
  // Half a degree is about 55 kilometres, so on this map stays 2600 metres apart would lie on one
  // another, and the one of 50 minutes wins.
  const wide = { ...session, bboxMaxLat: session.bboxMinLat + 0.5 }
  const island = [...stay(30, 600, () => 400), ...stay(50, 3000, () => 3000)]
  expect(preparePlayback(wide, island).stops).toMatchObject([{ durationMs: 50 * 60_000 }])
  // A drift of 18 metres a minute makes 1080 metres in the hour, which is no stay although the
  // points are marked as stationary.
  const drifting = stay(60, 0, minute => 18 * minute)
  expect(prepare([...drifting, ...measured([3700, 1200])]).stops).toEqual([])
  // Forty minutes at one place without a fix between them prove nothing.
  expect(prepare(measured([0, 0], [50, 50], [50 + 2400, 50], [2500, 120])).stops).toEqual([])
})

test.each([
  [299_999, '5分钟'],
  [59 * 60_000, '59分钟'],
  [95 * 60_000, '1.6小时'],
  [9 * 3_600_000, '9小时'],
])('a stay of %i ms', (milliseconds, text) => expect(formatStay(milliseconds)).toBe(text))

test('whoever only sat there has gone no way', () => {
  const sitting = measured([0, 0], [60, 12, 'stationary_filtered'], [120, 3, 'stationary_filtered'])
  expect(prepare(sitting).distances).toEqual([0, 0, 0])
})

test('distances never shrink, and are measured where none are stored', () => {
  const storing = (...metres: number[]) =>
    measured([0, 0], [10, 100], [20, 250]).map((point, index) => ({
      ...point,
      cumulativeDistanceMeters: metres[index]!,
    }))
  // The stored 3 after a 5 is raised to 5. All zeros or a negative value make the stored ones
  // unusable, and the places are measured instead.
  expect(playbackCumulativeDistances(storing(5, 3, 9))).toEqual([5, 5, 9])
  for (const unusable of [storing(0, 0, 0), storing(0, -1, 9)])
    expect(playbackCumulativeDistances(unusable).map(value => Math.round(value / 10))).toEqual([0, 10, 25])
})

test('a point far off between two near ones does not count for the view', () => {
  // The place at 300 metres lies between those at 0 and 50, so one wild fix doesn't widen the
  // view.
  const way = [north(0), north(300), north(50), north(90)]
  expect(despikePoints(way)).toEqual([way[0], way[2], way[3]])
})
