/*
 * Tests how odd server answers are read, how the catches of a day are added up, and which answer
 * WaterTabsModel keeps when questions overlap. For the last, the mocked api puts each question
 * about catches in a shared list and leaves its promise open, so that the test decides when and in
 * which order the answers come.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import type { CatchSummary } from '../../caught/catchSummary'
import { PageLife } from '../../common/PageLife'
import { placeKind } from '../../shared/placeKind'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import type { CatchFilter } from './api'
import { readAreaCatchStatistics, readHotSpots } from './areaCatches'
import { dailyCatches } from './catchTrend'
import { WaterTabsModel } from './WaterTabsModel'
import { readWaterDetail } from './waterDetail'

interface Question {
  filter: CatchFilter
  answer: (catches: CatchSummary[]) => void
}
/**
 * vi.mock is moved above the imports, so its factory can use only what vi.hoisted has made before
 * it.
 */
const server = vi.hoisted(() => ({ questions: [] as Question[] }))
vi.mock('./api', () => {
  const known = { known: async () => undefined }
  return {
    hotSpots: known,
    areaCatches: known,
    areaStatistics: known,
    fetchHotSpots: async () => [],
    fetchAreaStatistics: async () => undefined,
    fetchAreaCatches: (filter: CatchFilter) =>
      new Promise<CatchSummary[]>(answer => server.questions.push({ filter, answer })),
  }
})
vi.mock('../openPlace')

beforeEach(async () => {
  await openPreferences(memoryStorage())
  // The list is new but the server object stays the same: the mock looks the list up at each call
  // and so finds the new one.
  server.questions = []
})
/**
 * A timer runs after the promise callbacks that are already waiting, so by then the model has
 * taken in an answer.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

test('an odd answer still opens the water, and what is missing is no number', () => {
  expect(readWaterDetail({})).toMatchObject({ tags: [], trend: [], species: [] })
  const detail = readWaterDetail({
    name: '太湖',
    rating: null,
    commentNum: '12',
    distance: 'near',
    geometry: 'round',
    tags: [' 湖泊 ', '', 3],
    activeFriendList: ['?', { usersId: 7, catchNum: '3', attention: 'TRUE' }, { nickName: '无名' }],
    fishList: [{ fishName: '鲫鱼', total: '8' }, null],
    weather: { dayIndex: null, hourlyIndex: [{ index: '55' }, 'x'], wind: 'strong' },
  })
  // toEqual passes over fields that are undefined, so rating, distance, geometry and wind may be
  // there without a value, but not with one. Numbers in text are read, the number 3 becomes a tag,
  // blank tags go, and list entries that are no record or lack their id are left out.
  expect(detail).toEqual({
    name: '太湖',
    reviews: 12,
    tags: ['湖泊', '3'],
    species: [],
    anglers: [{ id: '7', catchNum: 3, followed: true }],
    trend: [{ fishName: '鲫鱼', total: 8, days: [] }],
    weather: { hourlyIndex: [{ hour: '', index: 55 }] },
  })
  expect(readWaterDetail({ distance: 0 })?.distance).toBe(0)
  // Neither null nor the text 'NULL' is an id, so the trimmed spotId is taken, and latitude stands
  // in for a lat that is no number.
  expect(
    readHotSpots([
      { id: null, waterSpotId: 'NULL', spotId: ' 88 ', lat: 'abc', latitude: '30.5', centerLon: 120 },
      1,
    ]),
  ).toEqual([expect.objectContaining({ id: '88', position: gcj02(30.5, 120), sourceType: 1 })])
  expect(
    readAreaCatchStatistics({ nearbySixMonthList: [{ num: 2 }], top3WeightList: [{ fishTime: 0 }] }),
  ).toEqual({
    species: [],
    months: [{ label: '--月', count: 2 }],
    heaviest: [{ fishName: '未知鱼种', nickName: '匿名钓友' }],
  })
})

test('the trend adds up the species of a day, in order', () => {
  const of = (fishName: string, ...days: [date: string, count: number][]) => ({
    fishName,
    total: 0,
    days: days.map(([date, count]) => ({ date, count })),
  })
  // The 7th has 2 of one species and 1 of the other, which makes 3. The 8th is known only from the
  // second species and still has to come between the days of the first.
  const trend = [
    of('鲫鱼', ['2026-03-07', 2], ['2026-03-09', 1]),
    of('鲤鱼', ['2026-03-08', 4], ['2026-03-07', 1]),
  ]
  expect(dailyCatches(trend).map(({ label, count }) => `${label} ${count}`)).toEqual([
    '3/7 3',
    '3/8 4',
    '3/9 1',
  ])
})

test('after quick changes the catches are those of the marked order and species; the old ones stay till then', async () => {
  const place = {
    id: '100001',
    placeType: placeKind.water,
    name: '太湖',
    position: gcj02(31.2, 120.2),
    source: 'test',
  }
  const model = new WaterTabsModel(new PageLife(), place)
  const shown = () => model.shownCatches.map(({ id }) => id)
  // The model has asked its first question on being made, before any choice.
  server.questions[0]!.answer([{ id: 'newest' }])
  await settled()
  model.order('popular')
  model.onlySpecies('101')
  // Both changes have asked, but nothing is answered yet, so the first list is still on show.
  expect([shown(), model.catches.status]).toEqual([['newest'], 'loading'])

  // The answers come in the wrong order: the last question is answered first, and the late answer
  // to the one before it must not replace that.
  const [, popular, carps] = server.questions
  expect(carps?.filter).toEqual({ waterId: '100001', order: 'popular', fishId: '101' })
  carps?.answer([{ id: 'popular carp' }])
  popular?.answer([{ id: 'popular' }])
  await settled()
  // Going to another tab and back must keep both the list and the chosen species.
  model.choose('spots')
  model.choose('catches')
  expect([shown(), model.filter.fishId]).toEqual([['popular carp'], '101'])
})
