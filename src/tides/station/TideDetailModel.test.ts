import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { overlays } from '../../common/overlays/toast'
import { PageLife } from '../../navigation/PageLife'
import { TideDetailModel } from './TideDetailModel'
import type { TideDay } from './tideDays'
import { readTideDetail } from './tideDetail'

const day = (text: string) => new Date(`${text}T00:00:00`)
const inSeconds = (text: string) => new Date(text).getTime() / 1000

/** Rises from 100 by 10 centimetres an hour until noon, then falls by 20. */
function tidesOf(date: string, fields: object = {}): TideDay {
  const chartTides = Array.from({ length: 24 }, (_, hour) => ({
    dateTime: inSeconds(`${date}T00:00:00`) + hour * 3600,
    height: hour <= 12 ? 100 + hour * 10 : 220 - (hour - 12) * 20,
  }))
  return { detail: readTideDetail({ stationName: date, chartTides, ...fields })!, stored: false }
}

/** Answers when the test says so. */
function slowServer() {
  const answers = new Map<string, { answer: (day: TideDay) => void; fail: (error: Error) => void }>()
  return {
    days: (_: string, date: string) =>
      new Promise<TideDay>((answer, fail) => {
        answers.set(date, { answer, fail })
      }),
    async answer(date: string, tides = tidesOf(date)) {
      answers.get(date)!.answer(tides)
      await vi.advanceTimersByTimeAsync(0)
    },
    async fail(date: string) {
      answers.get(date)!.fail(new Error('请求失败，且未命中离线潮汐包'))
      await vi.advanceTimersByTimeAsync(0)
    },
  }
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2026-06-10T15:20:00') })
})
afterEach(() => {
  vi.useRealTimers()
  overlays.hideToast()
})

function open(stationNo = '15010') {
  const server = slowServer()
  const closed = vi.fn()
  const model = new TideDetailModel(new PageLife(closed), stationNo, '厦门', server.days)
  return { server, closed, model }
}

test('a picked hour changes header and row; the assessment still speaks of now', async () => {
  const { model, server } = open()
  expect(model.title).toBe('厦门')
  await server.answer('2026-06-10')
  expect([model.title, model.selectedIndex, model.currentHeightMetres]).toEqual(['2026-06-10', 15, 1.6])
  expect(model.assessment).toBe('目前正值退潮期，当前潮高 1.6m。')

  model.selectHour(3)
  expect([model.selectedIndex, model.currentHeightMetres]).toEqual([3, 1.3])
  expect(model.heightChangeMetres).toBeCloseTo(0.1)
  expect(model.assessment).toBe('目前正值退潮期，当前潮高 1.6m。')
})

test('the shown hour moves on with the clock until one is picked', async () => {
  const { model, server } = open()
  await server.answer('2026-06-10')
  await vi.advanceTimersByTimeAsync(15 * 60_000)
  expect(model.selectedIndex).toBe(16)
  model.selectHour(3)
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect([model.selectedIndex, model.nearestIndex]).toEqual([3, 17])
})

describe('another day', () => {
  test('of three tapped quickly, the last is shown, whichever answer comes last', async () => {
    const { model, server } = open()
    await server.answer('2026-06-10')
    for (const date of ['2026-06-11', '2026-06-12', '2026-06-13']) model.selectDay(day(date))
    await server.answer('2026-06-13')
    await server.answer('2026-06-11')
    expect([model.title, model.shownDate, model.selectedDate]).toEqual([
      '2026-06-13',
      day('2026-06-13'),
      day('2026-06-13'),
    ])
    expect([model.isToday, model.selectedIndex]).toEqual([false, 12])
  })

  test('that cannot be loaded leads back to the one that is shown', async () => {
    const { model, server, closed } = open()
    await server.answer('2026-06-10')
    model.selectDay(day('2026-06-11'))
    expect([model.selectedDate, model.lunarText]).toEqual([day('2026-06-11'), '农历四月廿五'])
    await server.fail('2026-06-11')
    await vi.advanceTimersByTimeAsync(1000)
    expect([model.selectedDate, model.isToday]).toEqual([day('2026-06-10'), true])
    expect(overlays.toast?.text).toBe('请求失败，且未命中离线潮汐包')
    expect(closed).not.toHaveBeenCalled()
  })
})

test('a page that stays empty says why and closes', async () => {
  const { server, closed } = open()
  await server.fail('2026-06-10')
  expect(overlays.toast?.text).toBe('请求失败，且未命中离线潮汐包')
  await vi.advanceTimersByTimeAsync(300)
  expect(closed).toHaveBeenCalledOnce()
})

test('without a station nothing is asked', async () => {
  const { closed } = open(' ')
  expect(overlays.toast?.text).toBe('站点信息异常，请重试')
  await vi.advanceTimersByTimeAsync(300)
  expect(closed).toHaveBeenCalledOnce()
})

test('the server names the days on offer, unless its answer is an old one', async () => {
  const { model, server } = open()
  expect(model.availableDays.map(each => each.getDate())).toEqual([9, 10, 11, 12, 13, 14, 15])
  const skycon = [
    { date: '2026-06-08T00:00+08:00', value: 'CLEAR_DAY' },
    { date: '2026-06-07T00:00+08:00', value: 'CLOUDY' },
    { date: '2026-06', value: 'FOG' },
  ]
  const answer = tidesOf('2026-06-10', { dayWeather: { skycon } })
  await server.answer('2026-06-10', { ...answer, stored: true })
  expect(model.availableDays).toHaveLength(7)
  model.selectDay(day('2026-06-11'))
  await server.answer('2026-06-11', answer)
  expect(model.availableDays).toEqual([day('2026-06-07'), day('2026-06-08')])
  expect(model.skyconByDay.get('2026-06-07')).toBe('CLOUDY')
})
