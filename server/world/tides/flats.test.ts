/*
 * Checks when people are sent out to forage on tidal flats, and what they are told when they are
 * not. One test walks through a year and holds every outing against tide levels and sun times
 * worked out separately. The others pin exact times and sentences for chosen ports and days, so a
 * change to the tide figures or the wording shows up here.
 */
import { expect, test } from 'vitest'
import { clockOf, dayMs, dayOf, hourMs, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import type { Stretch } from '../../../src/shared/sky/judgement'
import { computeSunTimes } from '../../../src/shared/sky/sun'
import { cm } from '../../../src/shared/unitFactors'
import { foragingOn } from './flats'
import { levelsBetween } from './tidePredictions'
import { flatsOf, type TideStation, tideStations } from './tideStations'

const port = (name: string) => tideStations.find(station => station.name === name)!

/**
 * 08:00 in China is 00:00 UTC of the same date, so the sun times belong to the day asked for.
 */
const sunOf = ({ position: { lat, lng } }: TideStation, day: string) =>
  computeSunTimes(new Date(midnightOf(day) + 8 * hourMs), lat, lng)

const foraging = (station: TideStation, day: string, dangers: Stretch[] = []) =>
  foragingOn(station, { day, sun: sunOf(station, day), dangers })

test('in a whole year, at no port anybody is sent into deep or rising water, or into the dark', () => {
  const newYear = midnightOf('2027-01-01')
  const quarter = 15 * minuteMs
  for (const station of tideStations.filter(({ accuracy }) => accuracy !== 'rough')) {
    // One day more than the loop visits, so that the margins after a late outing on the last day
    // still find levels.
    const levels = levelsBetween(station, new Date(newYear), new Date(newYear + 366 * dayMs), quarter)
    // Takes the samples inside the span: 06:05 to 07:25 gives the five from 06:15 to 07:15. The
    // indexes count quarters from `newYear`, so the levels must begin there without gaps.
    const heightsFrom = (from: number, until: number) =>
      levels
        .slice(Math.ceil((from - newYear) / quarter), Math.floor((until - newYear) / quarter) + 1)
        .map(({ height }) => height)
    // An estimate may be wrong: then all must hold of a tide that comes half an hour earlier, too.
    const [early, step] = station.accuracy === 'estimated' ? [30 * minuteMs, 10 * dayMs] : [0, dayMs]
    let days = 0
    for (let midnight = newYear; midnight < newYear + 365 * dayMs; midnight += step) {
      const { outings } = foraging(station, dayOf(midnight))
      if (outings.length > 0) days++
      for (const { from, until } of outings) {
        const told = `${station.name}, ${dayOf(from)} ${clockOf(from)}–${clockOf(until)}`
        const heights = heightsFrom(from, until + early)
        // Each height against the lowest before it, not just the one before, so a slow rise adds
        // up: 30, 20, 22 and 24 cm give -10, 2 and 4.
        const rises = heights.slice(1).map((height, i) => height - Math.min(...heights.slice(0, i + 1)))
        expect(Math.max(...rises), told).toBeLessThan(5 * cm)
        const { sunrise, sunset } = sunOf(station, dayOf(from))
        // A missing sunrise or sunset becomes NaN, both comparisons turn false and the test fails.
        expect([from >= Number(sunrise), until + 30 * minuteMs <= Number(sunset)], told).toEqual([true, true])
        expect(Math.max(...heightsFrom(from, until + early + 30 * minuteMs)), told).toBeLessThan(
          flatsOf(station) + 1 * cm,
        )
      }
    }
    // Without this, a planner that sends nobody out would pass. Estimated ports are tried every
    // tenth day, so 6 days with outings count as 60.
    expect((days * step) / dayMs, station.name).toBeGreaterThan(50)
  }
})

test('where the tides are known only roughly, nobody is sent out, whatever the weather', () => {
  const { outings, whyNot } = foraging(port('舟山'), '2027-04-14')
  expect([outings, whyNot?.text]).toEqual([[], '潮时只有粗略估算，算不准返回时间，请查当地潮汐表'])
})

// The last column holds either the outings or the reason why there are none. A reason names the
// date when the low water falls after midnight, as on the 16th for 2027-02-15.
test.each([
  ['汕尾', '2027-06-15', '11:35–12:30'],
  ['汕尾', '2027-07-04', '13:20–15:10'],
  ['厦门', '2027-05-20', '05:25–06:10、16:05–18:15'],
  ['北海', '2027-06-10', '06:05–07:25'],
  ['北海', '2027-06-12', '干潮时水位仍高，滩涂不露出'],
  ['北海', '2027-06-15', '23:46干潮，滩涂只在夜里露出'],
  ['厦门', '2027-02-15', '16日00:33干潮，滩涂只在夜里露出'],
  ['汕尾', '2027-02-28', '1日00:29干潮时水位仍高，滩涂不露出'],
  ['北海', '2027-06-09', '天亮后不久就开始涨潮'],
  ['大连', '2027-01-12', '天亮后滩涂露出时正在涨潮'],
  ['大连', '2027-07-24', '滩涂露出时天快黑了'],
  ['大连', '2027-04-03', '滩涂只露出片刻'],
])('%s, %s: %s', (name, day, told) => {
  const { outings, whyNot } = foraging(port(name), day)
  const times = outings.map(({ from, until }) => `${clockOf(from)}–${clockOf(until)}`).join('、')
  // The reason goes first, so a row with times also proves that no reason was given.
  expect(whyNot?.text ?? times).toBe(told)
})

test('why nobody can go is told while somebody sees bare ground, or a low water is still to come', () => {
  const until = (name: string, day: string) => clockOf(foraging(port(name), day).whyNot!.until)
  expect([until('北海', '2027-07-05'), until('北海', '2027-06-12')]).toEqual(['09:35', '17:02'])
})

test('a danger takes its time out of the hours on the flats, and the way back before it', () => {
  const at = (hour: number) => new Date(midnightOf('2027-04-14') + hour * hourMs)
  const hoursWithFog = (start: number, end: number) => {
    const [from, until] = [at(start), at(end)]
    const fog: Stretch = { from, until, closes: ['flats'], dangers: [{ danger: 'fog', from, until }] }
    const { outings, whyNot } = foraging(port('北海'), '2027-04-14', [fog])
    return whyNot?.text ?? outings.map(each => `${clockOf(each.from)}–${clockOf(each.until)}`).join()
  }
  // Fog in the evening leaves the whole outing as it is, which the next three cases cut down.
  expect(hoursWithFog(20, 21)).toBe('06:30–09:15')
  expect(hoursWithFog(6, 8)).toBe('08:00–09:15')
  // The outing ends a full hour before the fog, to leave time for the way back.
  expect(hoursWithFog(9, 10)).toBe('06:30–08:00')
  // The same hour before fog at 08:00 would leave 06:30 to 07:00 at most; no outing is offered and
  // the fog is told as the reason.
  expect(hoursWithFog(8, 10)).toBe('09:15干潮前后能见度差，不要靠近水边，也不要出船')
})
