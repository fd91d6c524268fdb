/*
 * Runs TideDetailModel, and the calendar on top of it, against a server whose answers the test
 * gives by hand and a clock that it moves. A test opens a page, lets days be answered or fail, and
 * reads what the page would show. The made-up tides follow a simple cosine, so the expected
 * heights can be worked out on paper. Since the time is faked, waiting means advancing the timers,
 * which also runs whatever the model has planned for then.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { dayOf } from '../../base/chinaTime'
import type { Known } from '../../common/loading/LoadState'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { warningToday } from '../../shared/sky/warnings'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { phaseOf } from './foraging'
import { TideCalendarModel } from './TideCalendarModel'
import { TideDetailModel } from './TideDetailModel'
import { readTideDetail, type TideDetail } from './tideDetail'

/**
 * Midnight in China, whatever the time zone of the machine.
 */
const day = (text: string) => new Date(`${text}T00:00:00+08:00`)

/** Low water of 1 m at 6:00 and 18:00, high water of 3 m at noon. */
function tidesOf(date: string, fields: object = {}): TideDetail {
  // The server's form: seconds since the epoch, and heights in centimetres, so 100 is read as 1
  // metre.
  const at = (hour: number, height: number) => ({
    dateTime: day(date).getTime() / 1000 + hour * 3600,
    height,
  })
  // There are 25 values, so that the following midnight is included and the curve reaches the end
  // of the day. At 15:30 the formula gives 174, the 1.74 m that a test below expects.
  const heights = Array.from({ length: 25 }, (_, hour) => 200 + 100 * Math.cos((hour * Math.PI) / 6))
  return readTideDetail({
    stationName: date,
    chartTides: heights.map((height, hour) => ({ ...at(hour, height), weathers: {} })),
    tides: [at(6, 100), at(12, 300), at(18, 100)],
    ...fields,
  })!
}

/** Answers when the test says so. */
function slowServer(kept: Record<string, TideDetail> = {}) {
  // One entry a date: a repeated request replaces the former one, and answer then settles the
  // newest. A date that nobody asked for has no entry, so answering it makes the test fail.
  const answers = new Map<string, { answer: (day: TideDetail) => void; fail: (error: Error) => void }>()
  // Advancing by nothing lets pending promise callbacks run, so the model has taken the answer in
  // before the test reads it.
  const settled = () => vi.advanceTimersByTimeAsync(0)
  return {
    asked: answers,
    days: {
      // The abort signal is ignored, so an answer can still arrive for a day that has been left.
      load: (_: AbortSignal, date: string) =>
        new Promise<TideDetail>((answer, fail) => {
          answers.set(date, { answer, fail })
        }),
      // What the device has kept, stamped with the midnight of its day; undefined for other days.
      async known(date: string): Promise<Known<TideDetail> | undefined> {
        return kept[date] && { value: kept[date], time: day(date) }
      },
    },
    async answer(date: string, tides = tidesOf(date)) {
      answers.get(date)!.answer(tides)
      await settled()
    },
    async fail(date: string) {
      answers.get(date)!.fail(new Error('网络不可用'))
      await settled()
    },
  }
}

/**
 * Shown both when another day cannot be had and when the page stays empty altogether.
 */
const noNetworkText = '请求失败，且未命中离线潮汐包'

// The expected texts depend on this moment, half past three in the afternoon, when the water falls
// from noon to 18:00.
beforeEach(async () => {
  await openPreferences(memoryStorage())
  vi.useFakeTimers({ now: new Date('2026-06-10T15:30:00+08:00') })
})
afterEach(() => {
  vi.useRealTimers()
  // The toast is shared by all tests in this module and would otherwise be found by the next one.
  popups.hideToast()
})

function open({ stationNo = '15010', kept = {} as Record<string, TideDetail> } = {}) {
  const server = slowServer(kept)
  const closed = vi.fn()
  const life = new PageLife(closed)
  const model = new TideDetailModel(life, stationNo, '厦门', server.days)
  // The time and height in the header, as the tests compare them; the height stays undefined while
  // there is none.
  const header = () => [model.shownTime, model.shownHeight?.toFixed(2)]
  return { server, closed, life, model, header }
}

/** What leads the page. */
const warned = ({ detail, now }: TideDetailModel) => warningToday(detail!.dangers!, now)

test('the header speaks of this minute but for one after a finger picked an hour; the assessment always does', async () => {
  const { model, server, life, header } = open()
  expect([model.title, ...header()]).toEqual(['厦门', '--:--', undefined])
  await server.answer('2026-06-10')
  const now = '目前正值退潮期，当前潮高 1.74 m。'
  expect([model.title, ...header(), model.assessment]).toEqual(['2026-06-10', '15:30', '1.74', now])
  // An hour earlier, at 14:30, the water stood at 2.26 m: 1.74 - 2.26 = -0.52.
  expect(model.heightChange).toBeCloseTo(-0.52, 1)

  // A pick goes to the nearest full hour, 3:00, where the cosine is zero and the height 2 m. The
  // assessment keeps to the present.
  model.pickHour(2.9)
  expect([...header(), model.assessment]).toEqual(['03:00', '2.00', now])
  await vi.advanceTimersByTimeAsync(20_000)
  // The second pick starts the minute afresh. 59 seconds later, 79 after the first pick, 5:00
  // still stands; one second more and the header is back at the present, by now 15:31.
  model.pickHour(5)
  await vi.advanceTimersByTimeAsync(59_000)
  expect(header()[0]).toBe('05:00')
  await vi.advanceTimersByTimeAsync(1000)
  expect(header()[0]).toBe('15:31')

  model.pickHour(3)
  // Setting the clock runs no timers, so it is showing the page again that ends the pick here.
  vi.setSystemTime('2026-06-10T15:50:00+08:00')
  life.showAgain()
  expect(header()[0]).toBe('15:50')
})

test('the table begins at the present hour, and late in the evening has the last ones', async () => {
  const { model, server } = open()
  await server.answer('2026-06-10')
  const shown = () => [model.rows.map(({ hour }) => hour).join(), model.highlightedRow]
  expect(shown()).toEqual(['15,16,17,18,19', 0])
  // 3:00 is not among the five rows, so none is highlighted until the table is opened to the whole
  // day.
  model.pickHour(3)
  expect(shown()[1]).toBeUndefined()
  model.toggleHourly()
  expect([model.rows.length, model.highlightedRow]).toEqual([24, 3])
  vi.setSystemTime('2026-06-10T22:10:00+08:00')
  // Choosing the day again folds the table and drops the picked hour. Five rows from 22 on would
  // run past 23, so they start at 19, and the present hour is at index 3.
  model.selectDay(day('2026-06-10'))
  expect(shown()).toEqual(['19,20,21,22,23', 3])
})

// Just after a turn, a comparison with an hour ago would mislead: at 6:10 the water rises and
// stands at 1.00 m, but at 5:10 it was 1.09 m. The model then compares with the turn itself, which
// the collected names show.
test('at no minute the water is lower while it rises, nor higher while it falls', async () => {
  const { model, server } = open()
  await server.answer('2026-06-10')
  const told = new Set<string>()
  for (let minute = 1; minute < 24 * 60; minute++) {
    vi.setSystemTime(day('2026-06-10').getTime() + minute * 60_000)
    model.showPresent()
    const { heightChange = 0, comparedWith, course, shownHour } = model
    // The factor makes a fall count as positive while the water falls. The time is passed as the
    // message, so a failure names its minute.
    expect(heightChange * (course!.isRising(shownHour) ? 1 : -1), model.shownTime).toBeGreaterThanOrEqual(0)
    told.add(comparedWith.name)
  }
  // A set keeps the order of first insertion: low water comes first at 6:00, high water at noon.
  expect([...told]).toEqual(['1小时前', '干潮', '满潮'])
})

test('a day with a storm is warned of it until the end that is told, pauses included', async () => {
  const { model, server } = open()
  // Thunder at 15, 16, 18, 19 and 20, with a pause at 17. The last of these hours lasts until
  // 21:00, which is the end the warnings tell.
  const chartTides = tidesOf('2026-06-10').hours.map(({ time }, hour) => ({
    dateTime: time!.getTime() / 1000,
    height: 200,
    weathers: {
      skyCon: [15, 16, 18, 19, 20].includes(hour) ? 'THUNDER_SHOWER' : 'CLOUDY',
      gust: 10,
      precipitation: 0,
      apparentTemperature: 20,
      visibility: 12,
    },
  }))
  // The second window lies in the pause of the storm and is dropped although its own hour is
  // without thunder; the first ends well before it.
  const fishingTimeList = [
    { start: 10, end: 12 },
    { start: 17, end: 18 },
  ]
  await server.answer('2026-06-10', tidesOf('2026-06-10', { chartTides, fishingTimeList }))
  // The maker's server recommends them all the same.
  expect(model.detail?.fishingWindows).toEqual([{ start: 10, end: 12 }])
  const at = (clock: string) => {
    vi.setSystemTime(`2026-06-10T${clock}:00+08:00`)
    model.showPresent()
    return warned(model)
  }
  const thunder = '有雷阵雨，及早收竿离开水边，别等打雷，预计持续到21点前后'
  // One moment before the storm, one in its pause, one in its last hour and one after it. In the
  // pause the warning names the next start, 18:00, but the same end.
  expect(['11:40', '17:00', '20:40', '21:10'].map(at)).toEqual([
    `15点前后${thunder}`,
    `18点前后${thunder}`,
    `现在${thunder}`,
    '',
  ])
})

// Wave height, expected warning, then the expected fishing and foraging windows. High waves take
// away the foraging hours on the flats, while the fishing window stays.
test.each([
  [3.8, '浪高2米以上，不要下滩、上礁和出船', [{ start: 10, end: 12 }], []],
  // A server that tells no waves keeps its hours.
  [-1, '', [{ start: 10, end: 12 }], [{ start: 16, end: 18 }]],
])(
  'where the maker’s server tells of waves (%d m), nobody is sent onto the flats below them',
  async (height, told, fishing, foraging) => {
    const { model, server } = open()
    const weathers = { skyCon: 'CLOUDY', gust: 10, precipitation: 0, visibility: 12, swellWaveHeight: height }
    const chartTides = tidesOf('2026-06-10').hours.map(({ time }) => ({
      dateTime: time!.getTime() / 1000,
      height: 200,
      weathers,
    }))
    const windows = { fishingTimeList: [{ start: 10, end: 12 }], seaTimeList: [{ start: 16, end: 18 }] }
    await server.answer('2026-06-10', tidesOf('2026-06-10', { chartTides, ...windows }))
    expect(warned(model)).toMatch(told)
    // Just these two fields of the detail are compared, but their arrays must agree in length as
    // well.
    expect(model.detail).toMatchObject({ fishingWindows: fishing, foragingWindows: foraging })
  },
)

test('a page that stays open hears each half hour of a storm that nobody foresaw', async () => {
  const { model, server } = open()
  await server.answer('2026-06-10')
  // After half an hour the model must have asked for the same day again: the first request is
  // already settled, and a second answer to it would change nothing.
  await vi.advanceTimersByTimeAsync(30 * 60_000)
  const at = (hour: number) => day('2026-06-10').getTime() / 1000 + hour * 3600
  const thunder = { danger: 'thunder', from: at(17), until: at(19) }
  const dangers = [{ from: at(17), until: at(19), dangers: [thunder] }]
  await server.answer('2026-06-10', tidesOf('2026-06-10', { dangers }))
  expect(warned(model)).toBe('17点前后有雷阵雨，及早收竿离开水边，别等打雷，预计持续到19点前后')
})

// The range needs to know whether the port has one tide a day. What the 10th has told is kept for
// the port, so it serves even while the 11th has no detail yet.
test('大潮 and 小潮 go by the port, once an answer has told how its tides come', async () => {
  const { model, server } = open()
  const spring = day('2026-06-16')
  expect(model.tideRangeOn(spring)).toBe('--')
  await server.answer('2026-06-10', tidesOf('2026-06-10', { hasOneTideADay: true }))
  model.selectDay(day('2026-06-11'))
  expect([model.detail, model.tideRangeOn(spring)]).toEqual([undefined, '大潮'])
})

describe('another day', () => {
  test('shows its own tides or none, with the height at noon', async () => {
    const { model, server, header } = open()
    await server.answer('2026-06-10')
    model.selectDay(day('2026-06-11'))
    // The lunar date needs no answer from the server; time and height show their placeholders
    // until the day's own tides arrive.
    expect([model.lunarText, model.detail, ...header()]).toEqual([
      '农历四月廿六',
      undefined,
      '--:--',
      undefined,
    ])
    await server.answer('2026-06-11')
    // Another day has no present minute, so the header takes noon, which is high water in these
    // tides.
    expect([model.isToday, ...header()]).toEqual([false, '12:00', '3.00'])
    // The 10th was answered before and is back at once, without a further answer.
    model.selectDay(day('2026-06-10'))
    expect(model.title).toBe('2026-06-10')
  })

  test('that is over recommends nothing any more', async () => {
    const { model, server } = open()
    model.selectDay(day('2026-06-09'))
    const at = (hour: number) => day('2026-06-09').getTime() / 1000 + hour * 3600
    const thunder = { danger: 'thunder', from: at(17), until: at(19) }
    await server.answer(
      '2026-06-09',
      tidesOf('2026-06-09', {
        dangers: [{ from: at(17), until: at(19), dangers: [thunder] }],
        seaTimeList: [{ start: 9, end: 11 }],
      }),
    )
    // The answer tells of a storm, but for a day that is over the assessment does not mention it.
    expect(model.assessment).toBe('这一天已过，潮汐和天气供回看。')
    expect(model.detail?.foragingWindows.map(window => phaseOf(window, model.presentHour))).toEqual(['over'])
  })

  test('that the calendar chooses takes the place of the shown one with its tides, if it has any', async () => {
    const { model, server } = open()
    const calendar = new TideCalendarModel(model)
    const shown = () => [model.dayText, model.title, dayOf(calendar.calendarSelectedDay)]
    await server.answer('2026-06-10')
    calendar.selectCalendarDay(day('2026-06-27'))
    // The calendar moves at once, while the page keeps its day and tides until the chosen day has
    // been answered.
    expect(shown()).toEqual(['6月10日', '2026-06-10', '2026-06-27'])
    await server.answer('2026-06-27')
    expect(shown()).toEqual(['6月27日', '2026-06-27', '2026-06-27'])

    // The 27th is kept in February. As its request fails, the page stays with 27 June while the
    // calendar keeps the choice.
    calendar.showMonth(day('2027-02-01'))
    await server.fail('2027-02-27')
    expect(shown()).toEqual(['6月27日', '2026-06-27', '2027-02-27'])
    // A day chosen on the page itself ends the calendar's own choice, and the calendar follows the
    // page again.
    model.selectDay(day('2026-06-11'))
    expect(dayOf(calendar.calendarSelectedDay)).toBe('2026-06-11')
    // This also gives up the month that was leafed to; otherwise the calendar would stay in
    // February 2027.
    calendar.backToToday()
    expect([...shown(), dayOf(calendar.calendarMonth)]).toEqual([
      '6月10日',
      '2026-06-10',
      '2026-06-10',
      '2026-06-01',
    ])
  })

  test('of three tapped quickly, the last is shown, whichever answer comes last', async () => {
    const { model, server } = open()
    await server.answer('2026-06-10')
    for (const date of ['2026-06-11', '2026-06-12', '2026-06-13']) model.selectDay(day(date))
    // The answers come in the wrong order on purpose: that for the 11th arrives when the 13th is
    // already shown, and must not replace it.
    await server.answer('2026-06-13')
    await server.answer('2026-06-11')
    expect([model.title, model.selectedDate]).toEqual(['2026-06-13', day('2026-06-13')])
  })

  test('that was seen before needs no network; any other leads back to the one that is shown', async () => {
    const { model, server, closed } = open({ kept: { '2026-06-11': tidesOf('2026-06-11') } })
    await server.answer('2026-06-10')
    model.selectDay(day('2026-06-11'))
    // The network fails, but the kept answer is enough to show the day.
    await server.fail('2026-06-11')
    expect(model.title).toBe('2026-06-11')

    model.selectDay(day('2026-06-12'))
    await server.fail('2026-06-12')
    // The way back takes a moment. It leads to the 11th, the day last shown, not to today, and the
    // page stays open because it has something to show.
    await vi.advanceTimersByTimeAsync(1000)
    expect([model.selectedDate, model.title]).toEqual([day('2026-06-11'), '2026-06-11'])
    expect(popups.toast?.text).toBe(noNetworkText)
    expect(closed).not.toHaveBeenCalled()
  })
})

test('at midnight an open page goes on with the new today, asked for in time, unless it shows another day', async () => {
  const { model, server } = open()
  await server.answer('2026-06-10')
  // The new day is requested as soon as today is answered, hours before midnight.
  expect([dayOf(model.selectedDate), server.asked.has('2026-06-11')]).toEqual(['2026-06-10', true])
  // 8.6 hours after 15:30 it is 00:06 of the 11th.
  await vi.advanceTimersByTimeAsync(8.6 * 3_600_000)
  expect([dayOf(model.selectedDate), model.isToday]).toEqual(['2026-06-11', true])
  // The 10th stays on offer after midnight, now as yesterday.
  expect(model.availableDays.map(dayOf)[0]).toBe('2026-06-10')
  await server.answer('2026-06-11')
  expect(model.shownTime).toBe('00:06')
  // A day chosen by hand is kept over the next midnight.
  model.selectDay(day('2026-06-14'))
  await vi.advanceTimersByTimeAsync(24 * 3_600_000)
  expect(dayOf(model.selectedDate)).toBe('2026-06-14')
})

test('the coming week lies ready, and days that are kept are not asked for again', async () => {
  const { server, life } = open({ kept: { '2026-06-13': tidesOf('2026-06-13') } })
  await server.answer('2026-06-10')
  // The page ends before the other days are answered. Each date in the loop must have been asked
  // for by its turn, or answer would throw.
  life.end()
  for (const date of [11, 12, 14, 15, 16]) await server.answer(`2026-06-${date}`)
  // A map keeps the order of insertion, so this checks the order of the requests too. The 13th is
  // missing because it was kept.
  expect([...server.asked.keys()].map(date => Number(date.slice(8)))).toEqual([10, 11, 12, 14, 15, 16])
})

test('a page that stays empty says why and closes', async () => {
  const { server, closed } = open()
  await server.fail('2026-06-10')
  expect(popups.toast?.text).toBe(noNetworkText)
  // The toast comes first and the page closes a little later.
  await vi.advanceTimersByTimeAsync(300)
  expect(closed).toHaveBeenCalledOnce()
})

test('without a station nothing is asked', async () => {
  // A number made of blanks counts as no station.
  const { closed, server } = open({ stationNo: ' ' })
  expect([popups.toast?.text, server.asked.size]).toEqual(['站点信息异常，请重试', 0])
  await vi.advanceTimersByTimeAsync(300)
  expect(closed).toHaveBeenCalledOnce()
})

test('the server names the days on offer, unless its answer is an old one', async () => {
  // The days come unsorted, and the last one lacks its day of the month; it must not become a day
  // on offer.
  const skycon = [
    { date: '2026-06-08T00:00+08:00', value: 'CLEAR_DAY' },
    { date: '2026-06-07T00:00+08:00', value: 'CLOUDY' },
    { date: '2026-06', value: 'FOG' },
  ]
  const answer = tidesOf('2026-06-10', { dayWeather: { skycon } })
  const { model, server } = open({ kept: { '2026-06-10': answer } })
  await vi.advanceTimersByTimeAsync(0)
  // The kept answer fills the page, but its list of days may be out of date, so the usual seven
  // are offered.
  expect([model.title, model.availableDays.length]).toEqual(['2026-06-10', 7])
  // A copy, so that the server's answer is a new object and not the kept one, though the content
  // is equal. Now its own days count, in order.
  await server.answer('2026-06-10', { ...answer })
  expect(model.availableDays).toEqual([day('2026-06-07'), day('2026-06-08')])
  expect(model.skyconByDay.get('2026-06-07')).toBe('CLOUDY')
})
