/*
 * Checks the path from hourly weather to closed times and to the sentences told about them. Each
 * case is a string with one character per hour; the characters pick weather from a table, `judge`
 * turns the hours into stretches, and these are compared as short text, asked for open times or
 * passed on to the warnings. Hours that the string leaves out are calm, so whatever is expected
 * comes from the characters written or from the site. One test also sends the stretches through
 * JSON and back. All moments are fixed in China's time, and none depends on the clock of the
 * machine.
 */
import { describe, expect, test } from 'vitest'
import { clockOf, dayMs, hourMs } from '../../base/chinaTime'
import { record } from '../../base/readers'
import { km, kmh } from '../unitFactors'
import type { PlaceHour, Site } from './danger'
import { judged as fields, isOpen, judge, type Stretch, seenFrom, writeDangers } from './judgement'
import { warningsOf, warningToday } from './warnings'

/**
 * Every figure that `dangersIn` asks for is told here and lies below its limits. Both matter:
 * without sky, gust, rain or felt temperature an hour would count as `unknownAir`, and without
 * waves as `unknownWaves`.
 */
const calm = {
  skycon: 'CLOUDY',
  apparentTemperature: 18,
  gust: 3,
  precipitation: 0,
  visibility: 20 * km,
  waves: 0.5,
}
/**
 * Sight of 1.7 km lies between the limits for fog (1.5) and for a blizzard (2), so that the wind
 * alone decides. The 4 mm/h are above the limit for heavy rain, which doesn't count while the sky
 * tells of snow.
 */
const snow = { ...calm, skycon: 'STORM_SNOW', precipitation: 4, visibility: 1.7 * km }
/**
 * Each entry changes only what its case needs. Some leave a figure out so that another has to
 * stand in: a wind of 40 km/h without gusts is taken as gusts of 60, a storm; heavy snow without a
 * sight is taken as 1.5 km, which is still a blizzard. The cold one is reckoned as -28 + 0.1 - 3.5
 * - 4, about -35.4, just past the limit of -35.
 */
const airs: Record<string, Omit<PlaceHour, 'time'>> = {
  '.': calm,
  雨: { ...calm, skycon: 'LIGHT_RAIN', precipitation: 0.5 },
  暴: { ...calm, skycon: 'STORM_RAIN', precipitation: 15 },
  雷: { ...calm, skycon: 'THUNDER_SHOWER', precipitation: 2 },
  雾: { ...calm, skycon: 'FOG', visibility: 0.8 * km },
  浓: { ...calm, skycon: 'STORM_RAIN', precipitation: 15, visibility: 0.8 * km },
  风: { ...calm, gust: 45 * kmh },
  浪: { ...calm, waves: 2.5 },
  涛: { ...calm, waves: 5 },
  '?': { ...calm, skycon: undefined },
  '!': { ...calm, waves: undefined },
  阵: { ...calm, gust: undefined, windSpeed: 40 * kmh },
  看: { ...calm, visibility: undefined },
  雪: snow,
  吹: { ...snow, gust: 39 * kmh },
  盲: { ...snow, gust: 39 * kmh, visibility: undefined },
  冻: { ...calm, apparentTemperature: undefined, temperature: -28, humidity: 0.6, windSpeed: 30 * kmh },
  热: { ...calm, apparentTemperature: 47 },
  涨: { ...calm, isFlooded: true },
  温: { ...calm, apparentTemperature: undefined },
}

/**
 * The hour at index i begins i hours after this, so the last of the 48 is 13:00 two days later.
 */
const start = Date.parse('2026-07-20T14:00:00+08:00')
const at = (clock: string) => new Date(`2026-07-20T${clock}:00+08:00`)

/** Of hours from 14:00 on; the rest of two days is calm. */
const judged = (hours: string, site?: Site) =>
  judge(
    Array.from({ length: 48 }, (_, i) => ({
      ...airs[hours[i] ?? '.']!,
      time: new Date(start + i * hourMs),
    })),
    site,
  )

describe('nobody should be at the water', () => {
  // Names the dangers spell by spell, so one that comes back after a pause stands there twice.
  // Nothing after the dash means that the end is unknown.
  const told = ({ from, until, dangers, closes }: Stretch) =>
    `${closes.includes('shore') ? '' : 'boats: '}${dangers.map(({ danger }) => danger).join()} ${clockOf(from)}-${until ? clockOf(until) : ''}`

  // Two calm hours between dangers are a pause within one stretch, three end it. Each ground is
  // judged by itself and equal results are merged, so in "浪..雾雾..浪" the shore is closed for the
  // fog alone, from 17:00 to 19:00, while for boats the swell bridges both gaps and closes 14:00
  // to 22:00. Floods come first in the list, then the shore, then the rest.
  test.each<[string, string[], Site?]>([
    ['', []],
    ['雨雨', []],
    ['.雷', ['thunder 15:00-16:00']],
    ['.雪雪吹雪', ['blizzard 17:00-18:00']],
    ['冻.热', ['cold,heat 14:00-17:00']],
    ['.温', ['unknownAir 15:00-16:00']],
    ['.雷..雷', ['thunder,thunder 15:00-19:00']],
    ['.雷...雷', ['thunder 15:00-16:00', 'thunder 19:00-20:00']],
    ['雾雾.暴', ['fog,heavyRain 14:00-18:00']],
    // Wind washes over reefs long before it is a danger elsewhere.
    ['.风风', ['boats: surf 15:00-17:00']],
    // So does the swell that runs ahead of a typhoon.
    ['.浪涛', ['storm 16:00-17:00', 'boats: swell,storm 15:00-17:00']],
    // Boats wait for the end of whatever comes between.
    ['浪..雾雾..浪', ['fog 17:00-19:00', 'boats: swell,fog,swell 14:00-22:00']],
    // What nobody knows is neither safe nor a danger, and never the end of one.
    ['.??', ['unknownAir 15:00-17:00']],
    ['.?雷?.', ['unknownAir 15:00-16:00', 'thunder,unknownAir 16:00-18:00']],
    ['.!!', ['boats: unknownWaves 15:00-17:00']],
    ['.!!', [], { isWithoutWaves: true }],
    ['.风雷', ['thunder 16:00-17:00'], { isIcebound: true }],
    // Where one figure is missing, another tells as much.
    ['.阵', ['storm 15:00-16:00']],
    ['.看', []],
    ['.盲', ['blizzard 15:00-16:00']],
    ['雷'.repeat(48), ['thunder 14:00-']],
    ['..雷', ['flood 14:00-', 'thunder 16:00-17:00'], { floodUntil: at('20:00') }],
    ['.涨涨雷', ['flood 15:00-17:00', 'thunder 17:00-18:00']],
  ])('in hours such as "%s": %j', (hours, expected, site) =>
    expect(judged(hours, site).map(told)).toEqual(expected),
  )

  test('from half an hour before the first full hour of it until it is over', () => {
    const storm = judged('.雷雷')
    const meets = (from: string, until: string) => !isOpen(storm, 'shore', at(from), at(until))
    // The stretch runs from 15:00 to 17:00 and its weather begins at 14:30. Both edges are open:
    // leaving at 14:30 sharp or coming at 17:00 sharp doesn't touch it.
    expect(meets('14:00', '14:30')).toBe(false)
    expect(meets('14:00', '15:00')).toBe(true)
    expect(meets('16:59', '18:00')).toBe(true)
    expect(meets('17:00', '18:00')).toBe(false)
  })
})

test('whoever stands on a reef should go while its waves are high', () => {
  // At 15:00 the shore itself is still open, as the swell closes only flats, reef and boat. Seen
  // from the reef, that stretch closes every ground, the shore included.
  const seen = seenFrom('reef', judged('浪..雾雾..浪'))
  expect(isOpen(seen, 'shore', at('15:00'), at('16:00'))).toBe(false)
})

test('the phone reads what the server has judged', () => {
  for (const hours of ['.雷..雾', '.??', '雷'.repeat(48)]) {
    const stretches = judged(hours)
    // JSON drops an `until` that is undefined, as in the case of 48 hours of thunder, and
    // `toEqual` takes a missing field and an undefined one for the same.
    const { dangers } = record(fields)(JSON.parse(JSON.stringify({ dangers: writeDangers(stretches) })))!
    expect(dangers).toEqual(stretches)
  }
})

describe('in words', () => {
  // The hours begin at 14:00 whatever `now` is; only the window of one day moves with it.
  const told = (hours: string, now = '14:00', site?: Site) =>
    warningsOf(judged(hours, site), {
      from: at(now),
      until: new Date(at(now).getTime() + dayMs),
      isNow: true,
    }).join('；')

  // In "雾雾.雷" fog and thunder share one stretch, so the fog gets no end of its own and the last
  // words name 18:00, when both are over. Hours of which nothing is known give no sentence.
  test.each([
    ['', ''],
    ['..雷', '16点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到17点前后'],
    ['..雷..雷', '16点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到20点前后'],
    ['雷雨雷雨', '现在有雷阵雨，及早收竿离开水边，别等打雷，预计持续到17点前后'],
    [
      '雾雾.雷',
      '现在能见度差，不要靠近水边，也不要出船；17点前后有雷阵雨，及早收竿离开水边，别等打雷；预计18点以后才安全',
    ],
    [
      '......................雷雷',
      '明天12点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到明天14点前后',
    ],
    [
      '雾....雾雾',
      '现在能见度差，不要靠近水边，也不要出船，预计持续到15点前后；19点前后能见度又变差，预计持续到21点前后',
    ],
    ['雾'.repeat(48), '现在能见度差，不要靠近水边，也不要出船，至少持续到后天13点前后'],
    ['.??', ''],
  ])('no danger is told to end while another goes on: "%s"', (hours, sentence) =>
    expect(told(hours)).toBe(sentence),
  )

  test('a storm is told until it is over, also while it pauses', () => {
    const thunder = '有雷阵雨，及早收竿离开水边，别等打雷，预计持续到21点前后'
    // One stretch from 15:00 to 21:00 with a pause at 17:00. At 14:40 it is already told as
    // present, because its weather begins at 14:30; at 17:10 the next spell is announced for
    // 18:00, still with the end of the whole.
    const storm = '.雷雷.雷雷雷'
    expect(['14:10', '14:40', '17:10', '20:40', '21:00'].map(now => told(storm, now))).toEqual([
      `15点前后${thunder}`,
      `现在${thunder}`,
      `18点前后${thunder}`,
      `现在${thunder}`,
      '',
    ])
  })

  test('late in the evening the hours after midnight are told, too', () => {
    // The thunder is at 01:00, eleven hours after the first.
    expect(warningToday(judged(`${'.'.repeat(11)}雷`), at('23:10'))).toContain('雷阵雨')
  })

  test('what has no end in sight lasts at least as long as whatever follows it the next day', () => {
    // Fog from 16:00 to 04:00, then thunder up to the last known hour. The thunder begins outside
    // today's window and isn't named, yet the end told has to be that of the whole stretch and not
    // the fog's.
    const days = judged(`..${'雾'.repeat(12)}${'雷'.repeat(34)}`)
    const today = { from: at('14:00'), until: at('23:59'), isNow: true }
    expect(warningsOf(days, today)).toEqual([
      '16点前后能见度差，不要靠近水边，也不要出船，至少持续到后天13点前后',
    ])
  })

  test('a flood lasts at least until the river is measured again', () => {
    // The spell itself runs an hour longer, to 09:00, and the stretch has no end, hence "at
    // least".
    const floodUntil = new Date('2026-07-21T08:00:00+08:00')
    expect(told('', '14:10', { floodUntil })).toBe('现在水情危险，不要靠近水边，至少持续到明天8点前后')
  })

  test('of another day the clock counts from that day', () => {
    const [day, next] = ['2026-07-20', '2026-07-21'].map(text => new Date(`${text}T00:00:00+08:00`))
    // Fog from 20:00 to 04:00, across midnight. Asked about the first day, its end belongs to the
    // following one; asked about the second, it is told from 0:00, where that window begins.
    const night = judged(`......${'雾'.repeat(8)}`)
    expect(warningsOf(night, { from: day!, until: next!, isNow: false })).toEqual([
      '20点前后能见度差，不要靠近水边，也不要出船，预计持续到次日凌晨4点前后',
    ])
    const dayAfter = new Date(next!.getTime() + dayMs)
    expect(warningsOf(night, { from: next!, until: dayAfter, isNow: false })).toEqual([
      '凌晨0点前后能见度差，不要靠近水边，也不要出船，预计持续到凌晨4点前后',
    ])
  })
})
