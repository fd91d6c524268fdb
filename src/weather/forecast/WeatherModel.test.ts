/*
 * Tests how WeatherModel chooses its place, asks for weather and treats late or failed answers.
 * The api module is replaced by one that records every question and leaves it open, so a test
 * settles them by index, in whatever order it needs. The user's movements are played by publishing
 * to currentLocation, which the tests share, and time is moved with fake timers where half hours
 * or midnight matter.
 */
import { autorun } from 'mobx'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { type Gcj02, gcj02, wgs84 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { currentLocation } from '../../location/currentLocation'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import type { WeatherPlace } from '../api'
import { WeatherModel } from './WeatherModel'
import type { ToldWeather } from './weatherSnapshot'

interface Question {
  place?: Gcj02
  answer: (weather: ToldWeather) => void
  fail: (error: Error) => void
}
/**
 * Hoisted, because vi.mock is moved above the imports and its factory needs this object to exist
 * by then.
 */
const server = vi.hoisted(() => ({ questions: [] as Question[] }))
vi.mock('../api', () => ({
  // The question is recorded during the call itself, so a test can look at it without waiting.
  fetchWeather: ({ position: place }: WeatherPlace) =>
    new Promise<ToldWeather>((answer, fail) => server.questions.push({ place, answer, fail })),
  // Nothing is kept on the phone, so any weather that a model shows comes from an answer of the
  // test.
  findLastWeather: async () => undefined,
}))

const xiamen = { position: gcj02(24.48, 118.09), name: '厦门' }
const beijing = { position: gcj02(39.9, 116.4), name: '北京市' }
const weatherOf = (temperature: number) => ({ data: { realtime: { temperature } }, time: new Date() })
function openPage() {
  const life = new PageLife()
  // Ends the page's life even when the test fails, so that its model doesn't react to what later
  // tests publish.
  onTestFinished(() => life.end())
  return life
}
/**
 * A timer runs after the promise callbacks that are already waiting. Under fake timers it would
 * never fire, so those tests advance the clock instead.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

beforeEach(async () => {
  // Node has no document; an EventTarget is enough to take listeners.
  vi.stubGlobal('document', new EventTarget())
  await openPreferences(memoryStorage())
  // The mock reads the list through the server object on each call, so a new array is enough to
  // start afresh.
  server.questions = []
})

test('a failed refresh keeps what is shown and its time', async () => {
  const model = new WeatherModel(openPage(), xiamen)
  const shown = weatherOf(18)
  server.questions[0]?.answer(shown)
  await settled()
  // Not awaited, as the refresh can't finish before the next line has failed its question.
  void model.refresh()
  server.questions[1]?.fail(new Error('网络不可用'))
  await settled()
  // The very same object, so its time is still that of the successful answer.
  expect(model.weather.value).toBe(shown)
  expect(popups.toast?.text).toBe('网络不可用')
})

test('without a place of its own the page follows the user', () => {
  const model = new WeatherModel(openPage())
  expect([model.title, server.questions[0]?.place]).toEqual(['实时天气', undefined])

  const fix = { wgs84: wgs84(24.48, 118.09), gcj02: xiamen.position, isIpLocation: false }
  // Where the network ends isn't where he is.
  currentLocation.publish({ ...fix, gcj02: beijing.position, isIpLocation: true })
  currentLocation.publish(fix)
  // The same position again, now with a city: the title gains its name, but no fourth question
  // follows.
  currentLocation.publish({ ...fix, city: '厦门市' })
  expect(model.title).toBe('厦门市天气')
  // First without a position, then for the rough place of the network, then for the exact fix that
  // replaces it.
  const asked = [undefined, beijing.position, xiamen.position]
  expect(server.questions.map(({ place }) => place)).toEqual(asked)

  // On the road the page stays with its place until it is asked anew.
  currentLocation.publish({ ...fix, gcj02: beijing.position, city: '北京市' })
  expect([model.title, server.questions.length]).toEqual(['厦门市天气', 3])
  void model.refresh()
  expect([model.title, server.questions[3]?.place]).toEqual(['北京市天气', beijing.position])

  // A name belongs to its own place only.
  expect(new WeatherModel(openPage(), { position: xiamen.position }).title).toBe('实时天气')
})

test('another place never shows the former one’s weather, whichever answer comes last', async () => {
  const standIn = ({ position, name }: typeof xiamen) =>
    currentLocation.publish({ wgs84: wgs84(0, 0), gcj02: position, isIpLocation: false, city: name })
  // The place must be published before the model is made, so that its first question is for
  // Xiamen.
  standIn(xiamen)
  const model = new WeatherModel(openPage())
  standIn(beijing)
  void model.refresh()
  expect([model.title, model.weather.value]).toEqual(['北京市天气', undefined])

  // In the order of asking. They are answered the other way round, so the 18 degrees of Xiamen
  // arrive last and must not replace the -3 of Beijing.
  const [ofXiamen, ofBeijing] = server.questions
  ofBeijing?.answer(weatherOf(-3))
  ofXiamen?.answer(weatherOf(18))
  await settled()
  expect(model.present(model.weather.value!).temperature).toBe(-3)

  standIn(xiamen)
  void model.refresh()
  // The failure leaves no value: Beijing's weather, shown until now, must not stand under Xiamen's
  // name.
  server.questions[2]?.fail(new Error('网络不可用'))
  await settled()
  expect(model.weather).toMatchObject({ status: 'failed', value: undefined, message: '网络不可用' })
})

test('who has driven on reads the weather of his new town by the next half hour', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-31T12:10:00+08:00') })
  const drive = ({ position, name }: typeof xiamen) =>
    currentLocation.publish({ wgs84: wgs84(0, 0), gcj02: position, isIpLocation: false, city: name })
  drive(xiamen)
  const model = new WeatherModel(openPage())
  drive(beijing)
  expect(model.title).toBe('厦门市天气')
  // From 12:10 to 12:31, just past the half hour at 12:30, when the model takes up the new place
  // and asks again.
  await vi.advanceTimersByTimeAsync(21 * 60_000)
  expect([model.title, server.questions.at(-1)?.place]).toEqual(['北京市天气', beijing.position])
  vi.useRealTimers()
})

test('a new day begins on the open page within a minute of midnight, and its weather is asked for', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-31T23:59:30+08:00') })
  const model = new WeatherModel(openPage(), xiamen)
  const range = (date: string, max: number) => ({ date, max })
  const data = { daily: { temperature: [range('2026-12-31', 18), range('2027-01-01', 12)] } }
  const told = { data, time: new Date() }
  server.questions[0]?.answer(told)
  // Lets the answer's promise callbacks run without moving the clock.
  await vi.advanceTimersByTimeAsync(0)
  const highest: (number | undefined)[] = []
  // The snapshot is made inside the autorun, so that MobX notices what it reads and runs this
  // again when the day changes.
  const lookAway = autorun(() => highest.push(model.present(told).todayTemperature.max))
  vi.advanceTimersByTime(60_000)
  // At 00:00:30 the second day's maximum counts. Two entries also mean that nothing else set off a
  // run in that minute.
  expect(highest).toEqual([18, 12])
  // One question from opening the page and one for the new day.
  expect(server.questions).toHaveLength(2)
  lookAway()
  vi.useRealTimers()
})
