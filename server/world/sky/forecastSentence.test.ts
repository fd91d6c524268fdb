import { expect, test } from 'vitest'
import { dayOf, hourMs } from '../../../src/base/chinaTime'
import { wgs84 } from '../../../src/base/coordinates'
import { nextDay, warningsOf } from '../../../src/shared/sky/warnings'
import { km } from '../../../src/shared/unitFactors'
import { forecastSentence } from './forecastSentence'
import { Sky } from './Sky'
import { skyAt } from './sampleSky'

const xiamen = wgs84(24.48, 118.09)

const calm = { skycon: 'CLOUDY', precipitation: 0, visibility: 20 * km, gust: 3, chanceOfRain: 0.1 } as const
const airs = {
  '.': calm,
  雨: { ...calm, skycon: 'LIGHT_RAIN', precipitation: 0.5 },
  雪: { ...calm, skycon: 'SLEET', precipitation: 0.5 },
  暴: { ...calm, skycon: 'STORM_RAIN', precipitation: 15 },
  浓: { ...calm, skycon: 'STORM_RAIN', precipitation: 15, visibility: 0.8 * km },
  雷: { ...calm, skycon: 'THUNDER_SHOWER', precipitation: 2 },
  雾: { ...calm, skycon: 'FOG', visibility: 0.8 * km },
  风: { ...calm, gust: 12 },
  浪: { ...calm, waves: 2.5 },
  云: { ...calm, chanceOfRain: 0.52 },
} as const

/** What a page says at 14:00 of these hours; the rest of the time is calm, and after midnight it has another temperature. */
function told(hours: string, [today, tomorrow] = [28, 25]): string {
  const now = Date.parse('2026-07-20T14:00:00+08:00')
  const hourAt = (time: Date) => {
    const hour = (time.getTime() - now) / hourMs
    const air = airs[(hours[hour] ?? '.') as keyof typeof airs]
    return { ...skyAt(xiamen, time), ...air, temperature: hour < 10 ? today : tomorrow }
  }
  const sky = new Sky(xiamen, { hourAt })
  const warnings = warningsOf(sky.dangersOn(dayOf(now)), nextDay(new Date(now)))
  return [...warnings, forecastSentence(sky, new Date(now))].filter(Boolean).join('；')
}

test.each([
  ['', '未来24小时没有雨；明天比今天凉快'],
  [`${'.'.repeat(30)}暴`, '未来24小时没有雨；明天比今天凉快'],
  ['...云', '未来24小时可能有雨；明天比今天凉快'],
  ['雨雨', '这场雨预计16点前后停；明天比今天凉快'],
  ['.雨', '15点前后有小雨；明天比今天凉快'],
  [`${'.'.repeat(15)}雪雪雪雪雪`, '明天凌晨5点前后有雨夹雪，预计明天10点前后停；明天比今天凉快'],
  [`${'.'.repeat(23)}${'雨'.repeat(8)}`, /^明天13点前后有小雨，预计明天21点前后停/],
  ['雨'.repeat(80), /^这场雨还会持续一天以上/],
  ['.风', '15点前后阵风可达6级，不要下滩、上礁和出船，预计持续到16点前后；未来24小时没有雨'],
  [
    '.风......雷',
    '22点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到23点前后；15点前后阵风可达6级，不要下滩、上礁和出船，预计持续到16点前后',
  ],
  // Whoever goes out by boat hears of the waves, however much else there is to warn of.
  [
    '浪浪浪雾浪浪浪浪浪雷浪浪',
    '现在浪高2米以上，不要下滩、上礁和出船，预计持续到明天凌晨2点前后；17点前后能见度差，不要靠近水边，也不要出船，预计持续到18点前后；23点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到明天凌晨0点前后',
  ],
  // The rain that comes with a danger is told by its warning.
  ['..雷', '16点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到17点前后'],
  [
    '.暴........雷',
    '15点前后有暴雨，每小时15毫米，小心涨水和路滑，预计持续到16点前后；明天凌晨0点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到明天凌晨1点前后',
  ],
  // Heavy rain that hides the shore at first is not told twice.
  [
    '.浓浓暴',
    '15点前后能见度差，不要靠近水边，也不要出船；17点前后有暴雨，每小时15毫米，小心涨水和路滑；预计18点以后才安全',
  ],
  // Lighter rain ahead of a danger comes after it, and has no end of its own.
  ['.雨雨雷', '17点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到18点前后；15点前后有小雨'],
  // Who waits for the end of a danger needs no other one.
  ['雷雨雷雨', '现在有雷阵雨，及早收竿离开水边，别等打雷，预计持续到17点前后'],
  ['雾雾雾', '现在能见度差，不要靠近水边，也不要出船，预计持续到17点前后'],
])('the forecast of "%s" begins with what matters most', (hours, sentence) =>
  typeof sentence === 'string' ? expect(told(hours)).toBe(sentence) : expect(told(hours)).toMatch(sentence),
)

test('in frost it may snow, and not rain', () => {
  expect(told('', [-20, -21])).toMatch(/^未来24小时没有雪；/)
  expect(told('...云', [-20, -21])).toMatch(/^未来24小时可能有雪；/)
})

test.each([
  [28, 25, '凉快'],
  [18, 15, '冷，注意添衣'],
  [15, 18, '暖和'],
  [26, 29, '热'],
])('after a day of %i °C, one of %i °C is called what it is', (today, tomorrow, words) => {
  expect(told('', [today, tomorrow])).toBe(`未来24小时没有雨；明天比今天${words}`)
})
