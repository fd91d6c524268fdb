/*
 * Checks the pure functions behind the diary: reading the home answer, sorting catches into days,
 * the streak, the best catch and the texts for weight and place. The raw answers go through
 * readCatchHome first, so the readers are tested along with the sums.
 */
import { expect, test } from 'vitest'
import { weightText } from '../../caught/catchSummary'
import { buildCatchCalendar, catchStreakDays } from './catchCalendar'
import { bestCatchOf, placeOf, readCatchHome, totalsOf } from './catchHome'
import { placeLine } from './placeLine'

const today = '2026-03-01'
/**
 * Takes times as a server may write them and gives the counts of the ninety days up to the fixed
 * today.
 */
const calendarOf = (...fishTimes: unknown[]) => {
  const latelyList = fishTimes.map((fishTime, index) => ({ id: index + 1, fishTime }))
  const times = readCatchHome({ latelyList })!.recent.flatMap(({ fishTime }) => fishTime ?? [])
  return buildCatchCalendar(times, today)
}

test("a catch stands on its day in China, whichever way its time is written and wherever the phone's clock is", () => {
  // One second before midnight in China, so a day taken from another time zone could show up as a
  // wrong place in the row.
  const lastSecond = Date.parse('2026-02-28T23:59:59+08:00')
  const ways = [lastSecond, lastSecond / 1000, String(lastSecond / 1000), '2026-02-28 23:59:59', '2026-02-28']
  // The five ways and the date with slashes make 6 on the 28th; midnight itself already belongs to
  // the 1st.
  expect(calendarOf(...ways, '2026/02/28', '2026-03-01 00:00:00').slice(-3)).toEqual([0, 6, 1])
  expect(calendarOf(0, null, '昨天', -5)).toEqual(Array.from({ length: 90 }, () => 0))
  // The first of the ninety days, the day before it, and one that has yet to come.
  expect(calendarOf('2025-12-02', '2025-12-01 23:59:59', '2026-03-02').filter(Boolean)).toEqual([1])
})

test('a streak ends with today', () => {
  // The 27th is the last empty day, at index 87 of 0 to 89, so the streak is 89 - 87 = 2.
  expect(catchStreakDays(calendarOf('2026-03-01', '2026-02-28', '2026-02-26'))).toBe(2)
  // Today is empty, so the streak is 0 whatever came before.
  expect(catchStreakDays(calendarOf('2026-02-28', '2026-02-27'))).toBe(0)
  // Without an empty day lastIndexOf gives -1, and the whole row counts: 3 - 1 + 1 = 3.
  expect(catchStreakDays([2, 1, 3])).toBe(3)
})

test('the heaviest catch takes its name and place from the list, and nothing is made up for what is missing', () => {
  // The id comes as a number and is compared as text. The entry 'x' can't be read and must not
  // spoil the one beside it.
  const latelyList = [{ id: 7, fishName: '鲈鱼', fishPic: '', cityName: '厦门市', adName: '集美区' }, 'x']
  const home = readCatchHome({ maxWeight: '3.24', maxCatchRecordId: 7, maxCatchFishName: '鱼', latelyList })!
  expect(bestCatchOf(home)).toEqual({ id: '7', weight: 3.24, fishName: '鲈鱼', place: '厦门市·集美区' })
  // No listed catch has the id 8, so the name comes from the totals and the place is missing.
  expect(bestCatchOf({ ...home, bestId: '8' })).toMatchObject({ fishName: '鱼', place: undefined })
  expect(bestCatchOf({ ...home, bestId: '8', bestName: undefined })?.fishName).toBe('神秘大鱼')
  expect(bestCatchOf({ ...home, maxWeight: 0 })).toBeUndefined()
  // A count is cut to a whole number, 3.9 to 3, and missing figures stay undefined, not 0.
  expect(totalsOf(readCatchHome({ fishNum: 3.9 })!).map(({ value }) => value)).toEqual([
    ...[undefined, undefined],
    ...[3, undefined],
  ])
  expect([placeOf({ id: '1', district: '集美区' }), placeOf({ id: '1' })]).toEqual(['集美区', '未知位置'])
})

test('a small fish weighs something, too', () => {
  expect([12, 0.44, 0.03, 0.004].map(weightText)).toEqual(['12.0', '0.44', '0.03', '0.004'])
})

test('a place line knows all quarters of the earth', () => {
  expect(placeLine({ lat: -33.868, lng: 151.2093, system: 'gcj02' })).toBe('33.87S / 151.21E')
  expect(placeLine()).toBe('--')
})
