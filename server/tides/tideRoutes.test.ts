/*
 * Checks the tide predictions and the answer built from them. Turning points are held against the
 * predictor library, and a year of them against the rule that highs and lows alternate. The labels
 * for wide and narrow tides are compared with the predicted ranges. The last tests look at the
 * whole answer for a day: its hours, currents, weather days, and the windows for the flats against
 * the dangers it names.
 */
import { createTidePredictor } from '@neaps/tide-predictor'
import { describe, expect, test } from 'vitest'
import { hourMs, midnightOf } from '../../src/base/chinaTime'
import { meanOf } from '../../src/base/numbers'
import { stretchesBetween } from '../../src/shared/sky/judgement'
import { readTideDetail } from '../../src/tides/station/tideDetail'
import { tideRangeOn } from '../../src/tides/tideRange'
import { testSky } from '../world/sky/sky.testing'
import { tideHours, turningPoints } from '../world/tides/tidePredictions'
import { harmonicsOf, hasOneTideADay, tideStations } from '../world/tides/tideStations'
import { tideDetail } from './tideRoutes'

const port = (name: string) => tideStations.find(station => station.name === name)!
const skyOver = (name: string) => testSky(port(name).position)
/**
 * Counted in UTC and cut to the date, so the list is the same in whatever zone the tests run.
 */
const daysOf2026 = Array.from({ length: 365 }, (_, i) =>
  new Date(Date.UTC(2026, 0, 1 + i)).toISOString().slice(0, 10),
)
const noon = Date.parse('2026-06-10T12:00:00+08:00')

test.each(['厦门', '大连'])('high and low waters of %s are the predictor’s own, to the minute', name => {
  // The mean level is left out, since it shifts heights but not the times and kinds of the turns
  // compared here.
  const predictor = createTidePredictor(harmonicsOf(port(name)).waves)
  for (const day of daysOf2026.slice(0, 60)) {
    const start = new Date(`${day}T00:00:00+08:00`)
    // The window is 24 hours from China's midnight, the same day that turningPoints is asked for.
    const own = predictor.getExtremesPrediction({ start, end: new Date(start.getTime() + 86_400_000) })
    const served = turningPoints(port(name), day)
    expect(served.map(turn => turn.high)).toEqual(own.map(turn => turn.high))
    served.forEach((turn, i) => {
      expect(Math.abs(turn.time.getTime() - own[i]!.time.getTime())).toBeLessThan(60_000)
    })
  }
})

test.each(['厦门', '海口', '北海', '汕尾'])('the waters of %s rise and fall in turn all year', name => {
  // Joined into one list, so that a turn lost or told twice at midnight would break the
  // alternation.
  const turns = daysOf2026.flatMap(day => turningPoints(port(name), day))
  // Without the first turn, index i in the full list is the one before the current turn.
  for (const [i, turn] of turns.slice(1).entries()) {
    expect(turn.high).toBe(!turns[i]!.high)
    expect(turn.high).toBe(turn.height > turns[i]!.height)
  }
  const heights = daysOf2026.flatMap(day => tideHours(port(name), day).map(hour => hour.height))
  expect(Math.min(...heights)).toBeGreaterThan(0)
  // An hour cannot stand above the highest high water, apart from a difference of less than 1.
  expect(Math.max(...heights)).toBeLessThan(Math.max(...turns.map(turn => turn.height)) + 1)
})

test.each(['厦门', '北海', '海口', '东方'])(
  '大潮 is the word for the days with the wide tides of %s',
  name => {
    const station = port(name)
    const meanRange = (label: string) => {
      // The label comes from the date and the kind of tide alone, without any heights, so
      // comparing it with the predicted ranges is a real check.
      const days = daysOf2026.filter(
        day => tideRangeOn(new Date(midnightOf(day)), hasOneTideADay(station)) === label,
      )
      const ranges = days.map(day => {
        const heights = tideHours(station, day).map(hour => hour.height)
        return Math.max(...heights) - Math.min(...heights)
      })
      return meanOf(ranges)
    }
    // The steps must be clear ones: if the middle days average 300, the wide ones need more than
    // 330.
    expect(meanRange('大潮')).toBeGreaterThan(meanRange('中潮') * 1.1)
    expect(meanRange('中潮')).toBeGreaterThan(meanRange('小潮') * 1.1)
  },
)

describe('a station’s day', () => {
  // Asked on 10 June for 20 June, so that today and the asked day cannot be mistaken for each
  // other.
  const detail = tideDetail(port('厦门'), '2026-06-20', noon, skyOver('厦门'))

  test('has the heights of China’s day from midnight to midnight, with the current running in with the flood', () => {
    // In seconds, not milliseconds. The 25 entries include the midnights at both ends.
    const first = Date.parse('2026-06-20T00:00:00+08:00') / 1000
    expect(detail.chartTides.map(hour => hour.dateTime)).toEqual(
      Array.from({ length: 25 }, (_, hour) => first + hour * 3600),
    )
    // A rise of more than 80 within the hour is well away from slack water, where the direction
    // would be in doubt.
    const rising = detail.chartTides.findIndex(
      (hour, i, all) => i > 0 && hour.height - all[i - 1]!.height > 80,
    )
    const falling = detail.chartTides.findIndex(
      (hour, i, all) => i > 0 && all[i - 1]!.height - hour.height > 80,
    )
    // Flood and ebb run in opposite directions, 180 degrees apart.
    expect(detail.chartTides[rising]!.direction).toBe(345)
    expect(detail.chartTides[falling]!.direction).toBe(165)
  })

  test('names the seven days round today, whatever day is asked for, and the sun of that day', () => {
    const days = detail.dayWeather.skycon.map(sky => sky.date.slice(0, 10))
    expect(days).toHaveLength(7)
    // From the day before today to five days after it; 20 June is outside and gets its sun from an
    // extra last entry.
    expect([days[0], days[6]]).toEqual(['2026-06-09', '2026-06-15'])
    expect(detail.dayWeather.astro.at(-1)).toMatchObject({
      date: expect.stringContaining('2026-06-20'),
      sunrise: { time: '05:19' },
    })
  })

  test('tells nothing of a sky that nobody can foresee', () => {
    // No sky is passed in, yet the heights remain, as they need only the harmonic constants.
    const later = tideDetail(port('厦门'), '2027-06-20', noon)
    expect([later.chartTides[12]!.weathers, later.seaTimeList]).toEqual([undefined, []])
    expect(later.chartTides[12]!.height).toBeGreaterThan(0)
  })
})

test('phones of any version hear of the flats, in full hours and to the minute, and why nobody may gather', () => {
  const on = (name: string, day: string) => tideDetail(port(name), day, midnightOf(day), skyOver(name))
  // Hours are decimal: 6.5 is 06:30 and 9.25 is 09:15. A day with such a window gives no reason
  // against gathering.
  expect(on('北海', '2027-04-14')).toMatchObject({
    seaTimeList: [{ start: 6.5, end: 9.25 }],
    noSeaTime: undefined,
  })
  expect(on('厦门', '2027-05-20')).toMatchObject({
    closedShores: expect.arrayContaining(['同安湾蛏蛤种苗保护区']),
  })
})

test.each(['厦门', '北海'])('no day of %s recommends hours on the flats that it warns of itself', name => {
  // Indexes 90 to 179 are 1 April to 29 June.
  const recommended = daysOf2026.slice(90, 180).flatMap(day => {
    const { foragingWindows, dangers } = readTideDetail(
      tideDetail(port(name), day, midnightOf(day), skyOver(name)),
    )!
    for (const { start = 0, end = 0 } of foragingWindows) {
      // Decimal hours turn into moments by counting from China's midnight, so 6.5 becomes 06:30
      // there.
      const [from, until] = [start, end].map(hour => new Date(midnightOf(day) + hour * hourMs))
      expect(stretchesBetween(dangers!, from!, until!), `${day} ${start}–${end}`).toEqual([])
    }
    return foragingWindows
  })
  // Without any recommended windows the loop above would check nothing and still pass.
  expect(recommended.length).toBeGreaterThan(10)
})
