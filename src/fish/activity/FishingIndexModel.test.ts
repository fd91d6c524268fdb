/*
 * Tests how FishingIndexModel chooses a species, asks for its index and reacts to place, time and
 * failures. The mocked api puts each request for an index into server.questions and leaves it
 * open, so a test decides when and in which order it is answered or fails. Tests with real timers
 * wait through settled; those with a faked clock advance it by 0 ms instead.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { minuteMs } from '../../base/chinaTime'
import { gcj02, wgs84 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { currentLocation } from '../../location/currentLocation'
import { ApiException } from '../../net/errors'
import { serverCode } from '../../shared/serverCode'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import type { IndexSubject } from './api'
import { FishingIndexModel } from './FishingIndexModel'
import { type FishIndexData, type FishingMethod, readFishIndexData, readIndexFishList } from './fishIndexData'
import { SpeciesPickerModel } from './SpeciesPickerModel'

/**
 * One open request: answer and fail settle the promise that the model is waiting for.
 */
interface Question {
  subject: IndexSubject
  answer: (index: FishIndexData) => void
  fail: (error: Error) => void
}
/**
 * Hoisted because the mock's factory uses it, and vi.mock runs before the imports.
 */
const server = vi.hoisted(() => ({ questions: [] as Question[], kept: [] as IndexSubject[] }))
/**
 * The species for each method code. The name also serves as the id, which lets tests compare
 * fishId with a readable name.
 */
const offered = { t: ['鲫鱼', '鲤鱼'], l: ['翘嘴'], h: ['黑鲷'] }
// Nothing is kept from earlier, so what a model shows must come from the answers in the test. The
// species pass through the real reader, behind an entry without an id that must not become the
// first choice.
vi.mock('./api', () => ({
  findLastIndexFish: async () => undefined,
  findLastIndex: async () => undefined,
  fetchIndexFishData: async (_: AbortSignal, type: FishingMethod) =>
    readIndexFishList([
      { fishName: 'without an id' },
      ...offered[type].map(name => ({ fishId: name, fishName: name })),
    ]),
  fetchMapIndexData: (_: AbortSignal, subject: IndexSubject) =>
    new Promise<FishIndexData>((answer, fail) => server.questions.push({ subject, answer, fail })),
  keepIndex: async (_: AbortSignal, subject: IndexSubject) => void server.kept.push(subject),
}))

const xiamen = { position: gcj02(24.48, 118.09), name: '厦门市' }
const indexOf = (score: number) => readFishIndexData({ hourly: [{ hours: '06', score }] })!
/**
 * A timeout runs after the promise callbacks that are already waiting, so the model has taken in
 * an answer by then.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

async function openPage() {
  const life = new PageLife()
  const model = new FishingIndexModel(life, xiamen)
  await settled()
  return { life, model }
}

// New storage for each test keeps a species chosen in one from becoming the first choice in the
// next.
beforeEach(async () => {
  await openPreferences(memoryStorage())
  server.questions = []
})

test('the first species is asked for; only the chosen one’s index may fill the page', async () => {
  const { model } = await openPage()
  expect([model.title, model.selectedFish?.fishName]).toEqual(['厦门市钓鱼指数', '鲫鱼'])
  model.commitFishSelection('t', '鲤鱼', model.fishList.value!)
  // Opening the page asked for 鲫鱼, the choice for 鲤鱼; both requests are still open.
  const [ofCrucian, ofCarp] = server.questions
  expect(ofCarp?.subject).toMatchObject({ fishId: '鲤鱼', fishingType: 't', position: xiamen.position })

  // The chosen species is answered first and the abandoned one after it. The score must stay 70
  // and not turn into the late 50.
  ofCarp?.answer(indexOf(70))
  ofCrucian?.answer(indexOf(50))
  await settled()
  expect(model.index.value?.hourly[0]?.score).toBe(70)
})

test('looking through another method changes nothing until a species is tapped', async () => {
  const { life, model } = await openPage()
  const picker = new SpeciesPickerModel(life, model)
  // This turn is not awaited: the next one overtakes it, and only the species of 'h' may remain.
  void picker.offered.turnTo('l')
  await picker.offered.turnTo('h')
  expect(picker.offered.value?.map(({ fishName }) => fishName)).toEqual(['黑鲷'])
  expect([model.fishingType, model.selectedFish?.fishName]).toEqual(['t', '鲫鱼'])

  // Tapping commits the method and the species together. The two questions show that looking
  // through 'l' and 'h' asked for no index.
  picker.choose(picker.offered.value![0]!)
  await settled()
  expect([model.fishingType, model.selectedFish?.fishName]).toEqual(['h', '黑鲷'])
  expect(server.questions.map(({ subject }) => subject.fishId)).toEqual(['鲫鱼', '黑鲷'])
})

test('without a network the index stays, but never stands for another species', async () => {
  const { life, model } = await openPage()
  // Fails the newest request and gives what the page shows then: score, status and message.
  const cutOff = async () => {
    await settled()
    server.questions.at(-1)?.fail(new Error('网络不可用'))
    await settled()
    return [model.index.value?.hourly[0]?.score, model.index.status, model.index.message]
  }
  server.questions[0]?.answer(indexOf(50))
  await settled()
  // Showing the page again asks anew for the same species, so its failure leaves the 50 in place
  // without a message.
  life.showAgain()
  expect(await cutOff()).toEqual([50, 'loaded', undefined])
  // The 50 belongs to 鲫鱼. For 鲤鱼 there is nothing to show, so the same failure now reaches the
  // page.
  model.commitFishSelection('t', '鲤鱼', model.fishList.value!)
  expect(await cutOff()).toEqual([undefined, 'failed', '网络不可用'])
  expect(model.fishList.status).toBe('loaded')
})

const stand = (lat: number, lng: number, city: string) =>
  currentLocation.publish({ wgs84: wgs84(lat, lng), gcj02: gcj02(lat, lng), isIpLocation: false, city })

test('another place and the next start keep the choice; a few steps are no other place', async () => {
  // currentLocation is shared by the tests, so one that opens the model without a place publishes
  // its own first.
  stand(24.48, 118.09, '厦门市')
  const life = new PageLife()
  const model = new FishingIndexModel(life)
  await settled()
  model.commitFishSelection('t', '鲤鱼', model.fishList.value!)
  // A thousandth of a degree of latitude is about 110 m. The two questions are those for the first
  // species and for the chosen one; this step adds none.
  stand(24.481, 118.09, '厦门市')
  expect(server.questions).toHaveLength(2)
  stand(39.9, 116.4, '北京市')
  expect(model.title).toBe('北京市钓鱼指数')
  expect(server.questions[2]?.subject).toMatchObject({ fishId: '鲤鱼', position: { lat: 39.9 } })
  // The first page ends before the next opens, so 鲤鱼 can reach the new model only through the
  // stored preferences.
  life.end()
  const { model: next } = await openPage()
  expect(next.selectedFish?.fishName).toBe('鲤鱼')
})

test('whoever has walked to a closed shore reads so when he looks again, and what holds at the next one', async () => {
  stand(29.56, 119.03, '杭州市')
  const life = new PageLife()
  const model = new FishingIndexModel(life)
  await settled()
  server.questions[0]?.answer(indexOf(80))
  await settled()

  // Each walk covers 0.005 degrees, about 550 m, and then shows the page again, which is when the
  // model asks for the new position.
  const walkTo = async (lat: number) => {
    stand(lat, 119.03, '杭州市')
    life.showAgain()
    await settled()
    return server.questions.at(-1)!
  }
  const atShore = await walkTo(29.555)
  // This refusal comes from the server and concerns the place itself. Unlike a lost network it
  // must remove the old 80 and show its message.
  atShore.fail(new ApiException('此处禁钓', serverCode.gone))
  await settled()
  expect([model.index.value, model.index.message]).toEqual([undefined, '此处禁钓'])

  const atPond = await walkTo(29.55)
  atPond.answer(indexOf(60))
  await settled()
  expect(model.index.value?.hourly[0]?.score).toBe(60)
  // One question for each place: neither the refusal nor the walks caused a second one.
  expect(server.questions.map(({ subject }) => subject.position.lat)).toEqual([29.56, 29.555, 29.55])
})

// At 09:00 no further day is kept, while at 19:30 the following day is, for the species on show.
test.each([
  ['2026-08-10T09:00:00+08:00', []],
  ['2026-08-10T19:30:00+08:00', ['2026-08-11']],
])('who looks at %s gets the days %j for a start without a network', async (now, days) => {
  vi.useFakeTimers({ now: new Date(now) })
  // beforeEach resets only the questions, so the kept days are emptied here, before each case.
  server.kept = []
  const life = new PageLife()
  new FishingIndexModel(life, xiamen)
  await vi.advanceTimersByTimeAsync(0)
  server.questions.at(-1)!.answer(indexOf(70))
  await vi.advanceTimersByTimeAsync(0)
  expect(server.kept.map(({ day, fishId }) => [day, fishId])).toEqual(days.map(day => [day, '鲫鱼']))
  life.end()
  vi.useRealTimers()
})

// The start at half a minute past puts each check 30 seconds after a full minute. From 9:55:30, 4
// minutes lead to 9:59:30 with one question, and 1 more to 10:00:30 with two. 29 more reach
// 10:29:30 without a new one, and the last minute passes 10:30 and brings the third.
test('an open page asks anew when its hours may be over, and when other weather holds', async () => {
  vi.useFakeTimers({ now: new Date('2026-08-10T09:55:30+08:00') })
  const life = new PageLife()
  new FishingIndexModel(life, xiamen)
  const minutes = async (count: number) => {
    await vi.advanceTimersByTimeAsync(count * minuteMs)
    // Answering a request that is already settled does nothing, so this may run after each step,
    // whether or not a new question has come.
    server.questions.at(-1)!.answer(indexOf(70))
    await vi.advanceTimersByTimeAsync(0)
    return server.questions.length
  }
  // Until 9:59, 10:00, 10:29 and 10:30.
  expect([await minutes(4), await minutes(1), await minutes(29), await minutes(1)]).toEqual([1, 2, 2, 3])
  // The page's life ends while the clock is still faked, before the real timers return for other
  // tests.
  life.end()
  vi.useRealTimers()
})
