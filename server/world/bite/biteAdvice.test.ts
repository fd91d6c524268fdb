import { expect, test } from 'vitest'
import { hourMs, midnightOf } from '../../../src/base/chinaTime'
import { wgs84 } from '../../../src/base/coordinates'
import { freshwaterFish } from '../fish/freshwaterFish'
import { seaFish } from '../fish/seaFish'
import { testSky } from '../sky/sky.testing'
import { fishingAdvice, tomorrowInWords, warning, waterWarning } from './biteAdvice'
import { biteSituation } from './biteSituation'

const outing = {
  sky: testSky(wgs84(29.48, 119.28)),
  day: '2026-07-20',
  species: freshwaterFish[0]!,
  method: 't',
} as const

const at = (hour: number, day: string = outing.day) => new Date(midnightOf(day) + hour * hourMs)

test.each([
  [90, /^15:00-17:00仍好过明天。明天首选\d\d:00-\d\d:00，其次\d\d:00-\d\d:00。$/],
  [1, /^明天首选\d\d:00-\d\d:00，其次\d\d:00-\d\d:00。$/],
])('once the golden hours are over, a rest of %i points is weighed against tomorrow', (score, words) => {
  const situation = biteSituation(outing)!
  const hours = situation.hours.map(({ hour, sky }) => {
    const points = hour < 14 ? 99 : hour >= 15 && hour <= 17 ? score : 1
    return { hour, score: points, sky, isSafe: true }
  })
  expect(tomorrowInWords({ ...situation, hours, ahead: [], now: at(14) })).toMatch(words)
})

test('whoever hears when to go tomorrow also hears of the dangers of that day', () => {
  const sky = testSky(wgs84(24.26, 118.1))
  const species = freshwaterFish.find(({ name }) => name === '鲫鱼')!
  const day = '2027-06-16'
  const evening = biteSituation({ ...outing, species, sky, day, now: at(21, day) })!
  expect(tomorrowInWords(evening)).toBe(
    '明天首选18:00-19:00，其次06:00-09:00。' +
      '明天3点前后能见度差，不要靠近水边和出船，预计持续到明天6点前后；明天11点前后又能见度差；' +
      '明天12点前后有雷阵雨，打雷立即收竿离开水边；预计明天18点前后才安全。',
  )
})

test('where water freezes over, nobody is told where to stand, but what the ice is like', () => {
  const adviceIn = (lat: number, day: string) =>
    fishingAdvice(biteSituation({ ...outing, sky: testSky(wgs84(lat, 126.6)), day, now: at(10, day) })!)
  expect(adviceIn(45.8, '2026-11-10')).toMatch(/不要踩上冰面。$/)
  expect(adviceIn(45.8, '2027-01-05')).toMatch(/鲫鱼口一般.*上冰前先探冰，避开冰缝和有水流的地方。$/)
  // On the second of these days the frost has just ended.
  for (const day of ['2027-04-15', '2028-04-12'])
    expect(adviceIn(45.8, day)).toMatch(/冰已化酥，看着厚也不要踩上去。$/)
  expect(adviceIn(30, '2027-01-05')).toMatch(/。钓位选/)
  const warningOn = (day: string) =>
    waterWarning(biteSituation({ ...outing, sky: testSky(wgs84(45.8, 126.6)), day, now: at(10, day) })!)
  // A warning that lasts all winter would be read by nobody in April.
  expect(['2026-11-10', '2027-01-05', '2028-04-12'].map(warningOn)).toEqual([
    '水边可能结了薄冰，不要踩上冰面',
    '',
    '冰已化酥，看着厚也不要踩上去',
  ])
})

test('after a night of heavy rain whoever goes to a river looks at the water first, and nobody at a lake', () => {
  const adviceAt = (lat: number, lng: number, day = '2027-07-19') =>
    fishingAdvice(biteSituation({ ...outing, sky: testSky(wgs84(lat, lng)), day, now: at(5, day) })!)
  expect(adviceAt(24.6404, 117.6549)).toMatch(/^一天内雨大，江河可能涨水，先看水势再下竿。首选/)
  expect(adviceAt(24.6404, 117.6549, '2027-07-17')).not.toMatch('涨水')
  expect(adviceAt(24.6629, 118.0217)).not.toMatch('涨水')
})

test('while the wind is too strong for reefs and boats, sea fish are sought in shelter', () => {
  const sky = testSky(wgs84(38.87, 121.69))
  const species = seaFish.find(({ name }) => name === '黑鲷')!
  const advice = (day: string) => {
    const situation = biteSituation({ sky, day, species, method: 'h', now: at(5, day) })!
    return `${warning(situation)}。${fishingAdvice(situation)}`
  }
  expect(advice('2027-09-21')).toMatch(
    /^12点前后阵风可达6级，不要上礁和出船，预计持续到13点前后。.*钓位选避风的/,
  )
  expect(advice('2027-09-20')).toMatch(/钓位选礁区/)
})
