/*
 * Feeds raw answers through readTideDetail and checks the sentences that spotAssessmentText makes
 * of them, so the reader and the wording are tested together. The hour passed in decides which
 * windows still count; without one, as on other days than today, none is over. The last test looks
 * at the reader alone, with odd values and far too long lists.
 */
import { expect, test } from 'vitest'
import { readTideDetail } from './tideDetail'
import { spotAssessmentText } from './tideReadings'

/**
 * A test names just the fields it needs: missing lists become empty and missing single values
 * undefined, so the rest of the answer stays silent in the text.
 */
const detailOf = (fields: object) => readTideDetail(fields)!

test('the assessment says what is known', () => {
  // Four windows go in and two come out: one with an end alone is kept and shown with "--:00",
  // while the empty one and the one with impossible hours vanish.
  const detail = detailOf({
    fishingTimeList: [{ start: 5, end: 7 }, { end: 9 }, {}, { start: 99, end: -1 }],
    seaTimeList: [{ start: 22, end: 3 }],
  })
  expect(spotAssessmentText(detail, { rising: true, height: 1.46 }, 'meter')).toBe(
    '目前正值涨潮期，当前潮高 1.46 m。最佳垂钓时段：05:00–07:00、--:00–09:00。赶海推荐：22:00–03:00。不认识的螺不要吃，织纹螺可致命。',
  )
  // Without `rising` there is no sentence about the present tide. At 6.9 the window from 5 to 7
  // still runs; at 8 it is gone.
  const at = (hour: number) => spotAssessmentText(detail, { hour }, 'meter')
  expect([at(6.9), at(8)]).toEqual([
    '最佳垂钓时段：05:00–07:00、--:00–09:00。赶海推荐：22:00–03:00。不认识的螺不要吃，织纹螺可致命。',
    '最佳垂钓时段：--:00–09:00。赶海推荐：22:00–03:00。不认识的螺不要吃，织纹螺可致命。',
  ])
  const morning = detailOf({ fishName: '黑鲷', fishingTimeList: [{ start: 5, end: 7 }] })
  expect(spotAssessmentText(morning, {}, 'meter')).toBe('黑鲷最佳垂钓时段：05:00–07:00。')
  expect(spotAssessmentText(morning, { hour: 20 }, 'meter')).toBe('今天的好时段已过。')
  expect(spotAssessmentText(detail, {}, 'feet')).toMatch(/^最佳垂钓时段/)
  expect(spotAssessmentText(undefined, {}, 'meter')).toMatch(/^请参考满潮/)
})

test('the assessment warns of days without safe hours on the flats, and of closed shores', () => {
  const detail = detailOf({
    fishingTimeList: [{ start: 1, end: 2 }],
    noSeaTime: '滩涂只在夜里露出',
    noSeaTimeUntil: 19.5,
    closedShores: ['同安湾'],
  })
  expect(spotAssessmentText(detail, { hour: 0 }, 'meter')).toBe(
    '最佳垂钓时段：01:00–02:00。' + '不宜赶海：滩涂只在夜里露出。附近以下区域禁止垂钓和采捕：同安湾。',
  )
  // At 20 the reason against foraging has lapsed, as 19.5 is past, and the closed shores go
  // unmentioned because no window lies ahead.
  expect(spotAssessmentText(detail, { hour: 20 }, 'meter')).toBe('今天的好时段已过。')
})

test('who sets out, who turns back and who is late on the flats read what concerns them', () => {
  const detail = detailOf({ seaTimeList: [{ start: 11.75, end: 13.5 }] })
  const at = (hour?: number) => spotAssessmentText(detail, { hour }, 'meter')
  // Hours are decimal, so 11.75 reads 11:45. The advice turns between 13 and 13.1, well before the
  // end at 13.5, and the call to return still stands at 13.6, after it.
  expect([undefined, 13, 13.1, 13.6, 14].map(at)).toEqual([
    '赶海推荐：11:45–13:30。不认识的螺不要吃，织纹螺可致命。',
    '赶海推荐：11:45–13:30。不认识的螺不要吃，织纹螺可致命。',
    '现在不宜再下滩，滩上的人请在13:30前返回。',
    '13:30已过，还在滩上的人请马上返回。',
    '今天的好时段已过。',
  ])
})

test('a day without good hours has none where its weather is known, else nobody knows yet', () => {
  const textWith = (weathers?: object) =>
    spotAssessmentText(detailOf({ chartTides: [{ dateTime: 1, weathers }] }), {}, 'meter')
  // Even an empty weather record counts as a forecast, so the lack of windows then means a day
  // without good hours.
  expect(textWith({})).toMatch(/^建议在满潮/)
  expect(textWith()).toBe('还没有天气预报，垂钓和赶海时段未知。')
})

test('one odd value of an answer costs only itself, and no answer is too long', () => {
  const detail = detailOf({
    stationNo: 7,
    chartTides: [
      { dateTime: '1798678800000', height: '123.7', weathers: { gust: 36, wind: { speed: 18 } } },
      5,
    ],
    tides: 'none',
    dayWeather: { skycon: [{ value: 'FOG' }, { date: '2026-06-01' }], astro: null },
  })
  // The time is above 1e12 and so taken as milliseconds; 123.7 cm is rounded to 124 and becomes
  // 1.24 m; 36 and 18 km/h become 10 and 5 m/s. The bare 5 is no record and is dropped.
  expect(detail.hours).toEqual([
    { time: new Date('2026-12-31T09:00+08:00'), height: 1.24, weather: { gust: 10, windSpeed: 5 } },
  ])
  expect([detail.turningPoints, detail.dayWeather]).toEqual([
    [],
    { skycon: [{ date: '2026-06-01' }], astro: [] },
  ])
  const endless = Array.from({ length: 10_000 }, (_, i) => ({
    dateTime: i * 3600,
    height: i,
    start: 1,
    end: 2,
  }))
  const { hours, turningPoints, fishingWindows } = detailOf({
    chartTides: endless,
    tides: endless,
    fishingTimeList: endless,
  })
  for (const list of [hours, turningPoints, fishingWindows]) expect(list.length).toBeLessThan(200)
})
