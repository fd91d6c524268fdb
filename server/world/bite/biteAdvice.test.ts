/*
 * Checks the wording of the fishing advice for chosen places, days and hours. The tests change
 * some fields of one common outing, let `biteSituation` work it out and hand the result to the
 * advice functions. The hour given as `now` matters as much as the weather, since it decides
 * whether today or tomorrow is talked about. Where a test needs a certain river, score or wave
 * height, it sets that itself.
 */
import { expect, test } from 'vitest'
import { dayOf, hourMs, midnightOf } from '../../../src/base/chinaTime'
import { wgs84 } from '../../../src/base/coordinates'
import { freshwaterFish } from '../fish/freshwaterFish'
import { seaFish } from '../fish/seaFish'
import { type Setting, Sky } from '../sky/Sky'
import { skyAt } from '../sky/sampleSky'
import { testSky } from '../sky/sky.testing'
import { fishingAdvice, iceWarning, tomorrowInWords } from './biteAdvice'
import { biteSituation } from './biteSituation'

const outing = {
  sky: testSky(wgs84(29.48, 119.28)),
  day: '2026-07-20',
  species: freshwaterFish[0]!,
  method: 't',
} as const

const dalian = wgs84(38.87, 121.69)
/**
 * The hour counts from midnight in China, whatever the zone of the machine.
 */
const at = (hour: number, day: string = outing.day) => new Date(midnightOf(day) + hour * hourMs)

test.each([
  [90, /^今天15:00-17:00口差些，但仍比明天好。明天首选\d\d:00-\d\d:00，其次\d\d:00-\d\d:00。$/],
  [1, /^明天首选\d\d:00-\d\d:00，其次\d\d:00-\d\d:00。$/],
])('once the golden hours are over, a rest of %i points is weighed against tomorrow', (score, words) => {
  const situation = biteSituation(outing)!
  const hours = situation.hours.map(({ hour, sky }) => {
    // The best hours lie before 14:00 and are over. What remains from 15 to 17 gets the score
    // under test: 90 beats tomorrow, while 1 is below the least score worth staying for, so today
    // goes unmentioned.
    const points = hour < 14 ? 99 : hour >= 15 && hour <= 17 ? score : 1
    return { hour, score: points, sky, isSafe: true }
  })
  // `ahead` is emptied because tomorrow is not spoken of while today still has recommended hours.
  expect(tomorrowInWords({ ...situation, hours, ahead: [], now: at(14) })).toMatch(words)
})

test('whoever hears when to go tomorrow also hears of the dangers of that day', () => {
  const sky = testSky(wgs84(24.26, 118.1))
  const species = freshwaterFish.find(({ name }) => name === '鲫鱼')!
  const day = '2027-06-16'
  const evening = biteSituation({ ...outing, species, sky, day, now: at(21, day) })!
  // The windows come by their worth, so the evening is named before the morning; the dangers
  // follow in the order of the clock.
  expect(tomorrowInWords(evening)).toBe(
    '明天首选18:00-19:00，其次06:00-09:00。' +
      '明天凌晨3点前后能见度差，不要靠近水边，也不要出船，预计持续到明天6点前后；明天11点前后能见度又变差；' +
      '明天12点前后有雷阵雨，及早收竿离开水边，别等打雷；预计明天18点以后才安全。',
  )
})

test('where water freezes over, nobody is told where to stand, but what the ice is like', () => {
  const adviceIn = (lat: number, day: string) =>
    fishingAdvice(biteSituation({ ...outing, sky: testSky(wgs84(lat, 126.6)), day, now: at(10, day) })!)
  // The end of the text is tested because the words on ice take the place of those on where to
  // stand.
  expect(adviceIn(45.8, '2026-11-10')).toMatch(/不要踩上冰面。$/)
  expect(adviceIn(45.8, '2027-01-05')).toMatch(/鲫鱼开口一般.*上冰前先探冰，避开冰缝和有水流的地方。$/)
  // On the second of these days the frost has just ended.
  for (const day of ['2027-04-15', '2028-04-12'])
    expect(adviceIn(45.8, day)).toMatch(/冰已经酥了，看着厚也不要上冰。$/)
  expect(adviceIn(30, '2027-01-05')).toMatch(/。钓位选/)
  // Unlike the advice, `iceWarning` is silent about thick ice and gives its text without a full
  // stop.
  const warningOn = (day: string) =>
    iceWarning(biteSituation({ ...outing, sky: testSky(wgs84(45.8, 126.6)), day, now: at(10, day) })!)
  // A warning that lasts all winter would be read by nobody in April.
  expect(['2026-11-10', '2027-01-05', '2028-04-12'].map(warningOn)).toEqual([
    '水边可能结了薄冰，不要踩上冰面',
    '',
    '冰已经酥了，看着厚也不要上冰',
  ])
})

test('where three days of rain may raise a river, nobody is sent to it, and hears that nobody measures there', () => {
  const adviceAt = (setting: Setting, day = '2027-07-19') => {
    const sky = testSky(wgs84(24.6404, 117.6549), setting)
    return fishingAdvice(biteSituation({ ...outing, sky, day, now: at(5, day) })!)
  }
  // The river has no reading, hence the words about the missing station. Without a river the same
  // rain is not mentioned at all.
  expect(adviceAt({ river: {} })).toMatch(/^雨量大，江河可能涨水，附近没有水位站。/)
  expect(adviceAt({})).not.toMatch('涨水')
})

test('whoever asks at home, not far from a river in flood, is sent to ponds', () => {
  // A river in flood is enough for this warning, whatever the rain. It changes both the opening
  // and the place to stand.
  const riverNearby = { name: '九龙江', isInFlood: true }
  const advice = fishingAdvice(biteSituation({ ...outing, day: '2026-07-20', now: at(5), riverNearby })!)
  expect(advice).toMatch(/^附近九龙江水情危险，不要去江河边，改去鱼塘和水库。.*钓位选鱼塘和水库的岸边。$/)
})

test('while the waves are too high for reefs and boats, sea fish are sought in shelter, tomorrow’s too', () => {
  const day = '2027-09-20'
  const species = seaFish.find(({ name }) => name === '黑鲷')!
  const advice = (hour: number, waves: (time: Date) => number) => {
    // Gusts are held at 5 so that they do not differ between the cases; the waves may change with
    // time.
    const hourAt = (time: Date) => ({ ...skyAt(dalian, time), gust: 5, waves: waves(time) })
    const sky = new Sky(dalian, { hourAt, knowsWaves: true })
    return fishingAdvice(biteSituation({ sky, day, species, method: 'h', now: at(hour, day) })!)
  }
  // Days are texts like 2027-09-20, whose alphabetical order is that of the calendar. The sea is
  // calm until midnight and at 2.5 metres after it.
  const tomorrow = (time: Date) => (dayOf(time) > day ? 2.5 : 0.5)
  expect(advice(5, () => 0.5)).toMatch(/钓位选礁区/)
  expect(advice(5, () => 2.5)).toMatch(/浪2.5米。.*钓位选避风的/)
  expect(advice(5, tomorrow)).toMatch(/钓位选礁区/)
  // The same waves as in the line before, but at 23:00 the advice names tomorrow's hours, so
  // tomorrow's sea decides where to stand.
  expect(advice(23, tomorrow)).toMatch(/明天首选.*浪高2米以上.*钓位选避风的/)
})
