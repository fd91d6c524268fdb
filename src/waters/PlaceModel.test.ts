/*
 * Tests the model behind a place's page against a fake server that notes each question and answers
 * from a table by path. Most tests build a PlaceModel, wait until its details are there, and then
 * check what it shows or what it asked for. Nothing has to start the loading, as building the
 * model does. The session, the answers and the closed waters are shared by the tests, so a test
 * that signs in also signs out, and one that depends on an answer sets it first.
 */
import 'fake-indexeddb/auto'
import { runInAction } from 'mobx'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { closedWaters } from '../banZones/closedWaters'
import { minuteMs } from '../base/chinaTime'
import { type Gcj02, gcj02 } from '../base/coordinates'
import { PageLife } from '../common/PageLife'
import { popups } from '../common/popups/toast'
import { launchExternalUrl } from '../platform/outsideApps'
import { placeKind } from '../shared/placeKind'
import { openPreferences } from '../store/preferences'
import { session } from '../store/session'
import { memoryStorage } from '../store/storage'
import type { CommonDetail } from './commonDetail'
import { PlaceModel } from './PlaceModel'
import { saveReview } from './reviews/api'
import { ReviewsModel } from './reviews/ReviewsModel'
import { reviewSubject } from './reviews/reviewedPlace'

/**
 * Hoisted because vi.mock factories are moved above the imports, where an ordinary constant would
 * not be initialised yet.
 */
const server = vi.hoisted(() => ({
  asked: [] as { path: string; fields: Record<string, unknown> }[],
  answers: {} as Record<string, unknown>,
}))
// Presses the first choice of any action sheet at once, so that a flow which asks the user runs on
// to its end.
vi.mock('../common/popups/dialogs', () => ({
  showActionSheet: async ([first]: { onPressed(): void }[]) => first!.onPressed(),
}))
vi.mock('../platform/outsideApps', () => ({ launchExternalUrl: vi.fn(async () => true) }))
vi.mock('../net/api', () => {
  const ask = async (path: string, fields: Record<string, unknown>) => {
    server.asked.push({ path, fields })
    // A path without an answer gives a successful reply with null data, so tests need to set only
    // the answers that they care about.
    return { code: 100, data: server.answers[path] ?? null }
  }
  return { apiGet: ask, apiRequest: ask }
})
const typesAskedFor = (path: string) =>
  server.asked.filter(question => question.path === path).map(({ fields }) => fields.type)

beforeEach(async () => {
  // Only the questions are cleared here; answers set by one test remain for the next.
  server.asked = []
  await openPreferences(memoryStorage({ user_info: '{"id":"1"}', is_logged_in: 'true' }))
})

/**
 * Opens a page at 24° north, 118° east under the id 7, with `detail` as the server's answer. Tests
 * tell the map's values from the answer's by giving different ones in `detail`.
 */
const open = (placeType: number, detail: object = {}, exactly = false) =>
  new PlaceModel(
    new PageLife(),
    { id: '7', placeType, name: '近海', position: gcj02(24, 118), source: 'test' },
    { subject: '7', load: async () => detail, withReviews: true, exactly },
  )

const signIn = (token: string) =>
  runInAction(() => {
    session.token = token
  })

test.each([
  [{}, ['近海', undefined, gcj02(24, 118)]],
  [{ name: '东湾', address: '鼓浪屿', position: gcj02(25, 119) }, ['东湾', '鼓浪屿', gcj02(25, 119)]],
])('what the answer %j leaves out is as the map had it', async (detail, known) => {
  const place = open(placeKind.spot, detail)
  // Checked before the first wait: load is asynchronous, so the name can only come from the map
  // here.
  expect(place.name).toBe('近海')
  await vi.waitFor(() => expect(place.detail.value).toBeDefined())
  expect([place.name, place.address, place.position]).toEqual(known)
})

/**
 * The address has longitude before latitude, the reverse of gcj02's arguments. The coordinates are
 * strings because the number 25 would be written without its ".0".
 */
const wayTo = (lat: string, lng: string) =>
  expect.stringContaining(`//uri.amap.com/navigation?to=${lng},${lat},${encodeURIComponent('近海')}&`)

// Each outcome names one of `opened` and `told`. toEqual treats a missing key like an undefined
// one, so a row also proves that the other did not happen: no message when a map opens, no map
// when a message shows.
test.each([
  ['call', { phone: '0592-1' }, false, { opened: 'tel:0592-1' }],
  ['call', {}, false, { told: '暂无联系电话' }],
  ['navigate', { position: gcj02(25, 119) }, true, { opened: wayTo('25.0', '119.0') }],
  ['navigate', {}, false, { opened: wayTo('24.0', '118.0') }],
  ['navigate', {}, true, { told: '位置信息不可用' }],
] as const)('%s at a place with %j (exactly there: %s)', async (tap, detail, exactly, outcome) => {
  // The toast and the mock outlive a row, so both are emptied; otherwise the outcome of the row
  // before could satisfy or spoil this one.
  popups.hideToast()
  vi.mocked(launchExternalUrl).mockClear()
  const place = open(placeKind.spot, detail, exactly)
  await vi.waitFor(() => expect(place.detail.value).toBeDefined())
  place[tap]()
  await vi.waitFor(() =>
    expect({ opened: vi.mocked(launchExternalUrl).mock.lastCall?.[0], told: popups.toast?.text }).toEqual(
      outcome,
    ),
  )
})

test('a place that its user follows shows so once he has signed in on its page', async () => {
  const ground = open(placeKind.fishingGround)
  expect(ground.follow.label).toBe('收藏')
  // Set before signing in, as the fake server looks an answer up at the moment it is asked. The id
  // is a number here, while the page holds the string '7'.
  server.answers['/v1/water//waterFollowedList'] = [{ id: 7, type: 9, lat: 24, lon: 118 }]
  signIn('li')
  await vi.waitFor(() => expect(ground.follow.label).toBe('已收藏'))
  signIn('')
  // Checked without waiting: signing out must take the mark away at once, not after another
  // answer.
  expect(ground.follow.label).toBe('收藏')
})

test('whoever follows a river by one of its pieces follows all of it', async () => {
  server.answers['/v1/water//waterFollowedList'] = []
  signIn('li')
  const river = open(placeKind.water, { id: 'whole' })
  // Until the details are there, the identity still has the id 7 from the map; only afterwards is
  // it that of the whole river.
  await vi.waitFor(() => expect(river.detail.value).toBeDefined())
  // Not awaited yet, so that the list can be changed while the following is under way, as a real
  // server's would be.
  const followed = river.follow.followPlace()
  server.answers['/v1/water//waterFollowedList'] = [{ id: 'whole', type: 1, lat: 24, lon: 118 }]
  await followed
  await vi.waitFor(() => expect([river.follow.busy, river.follow.label]).toEqual([false, '已收藏']))
  expect(server.asked.find(({ path }) => path.endsWith('setWaterFollowed'))?.fields.ids).toBe('whole')
  signIn('')
})

test('what was said of today is gone with the day, whether the page was open or the phone has kept it', async () => {
  // Five minutes before midnight in China; the offset is written out so that the test does not
  // depend on the machine's time zone.
  vi.useFakeTimers({ now: new Date('2026-08-10T23:55:00+08:00') })
  const time = new Date()
  const spot = () =>
    new PlaceModel<{ name: string; advice?: string }>(
      new PageLife(),
      { id: '7', placeType: placeKind.spot, name: '近海', position: gcj02(24, 118), source: 'test' },
      {
        subject: '7',
        // Without a network, the kept answer is the only source of the details.
        load: () => Promise.reject(new Error('没有网络')),
        known: async () => ({ value: { name: '近海', advice: '今日宜出钓' }, time }),
        withoutToday: ({ name }) => ({ name }),
      },
    )
  const openPage = spot()
  await vi.advanceTimersByTimeAsync(minuteMs)
  // It is 23:56, so the advice still holds. The model also adds an undefined distance, which
  // toEqual ignores.
  expect(openPage.detail.value).toEqual({ name: '近海', advice: '今日宜出钓' })
  // Now it is 00:01, and the open page must have dropped the advice by itself.
  await vi.advanceTimersByTimeAsync(5 * minuteMs)
  expect(openPage.detail.value).toEqual({ name: '近海' })
  // This page gets the same kept answer, still dated 23:55 of the day before, so the advice must
  // go while it is read, not at a midnight that it lives through.
  const reopened = spot()
  await vi.advanceTimersByTimeAsync(1)
  expect(reopened.detail.value).toEqual({ name: '近海' })
  vi.useRealTimers()
})

test.each([
  ['begins', '2027-01-31', ['湖泊'], ['禁钓', '湖泊']],
  ['ends', '2027-08-31', ['禁钓', '湖泊'], ['湖泊']],
])(
  'where a closed season %s at midnight, the tags say so without a network',
  async (_, day, tags, tagsThen) => {
    // Two minutes before midnight on the day before the season's first day, or on its last. Only
    // Date and setInterval are faked; setTimeout remains real.
    vi.useFakeTimers({ now: new Date(`${day}T23:58:00+08:00`), toFake: ['Date', 'setInterval'] })
    // Registered rather than called at the end, so that the clock is restored even when an
    // expectation fails.
    onTestFinished(() => void vi.useRealTimers())
    // A ring of longitude and latitude pairs that ends where it starts, as GeoJSON requires. The
    // lake at 118, 24 lies in its middle.
    const shore = [
      [117, 23],
      [119, 23],
      [119, 25],
      [117, 25],
      [117, 23],
    ]
    const lake = { type: 'Feature', geometry: { type: 'Polygon', coordinates: [shore] } }
    const features = [{ ...lake, properties: { season: '02-01/08-31' } }]
    server.answers['/v1/banZone/bbox'] = { type: 'FeatureCollection', features }
    // Has to come before the page is built, so that the zone is known when the kept tags are
    // adjusted.
    await closedWaters.fetchAll()
    const time = new Date()
    const openPage = () =>
      new PlaceModel<CommonDetail>(
        new PageLife(),
        { id: '7', placeType: placeKind.water, name: '湖', position: gcj02(24, 118), source: 'test' },
        {
          subject: '7',
          load: () => Promise.reject(new Error('没有网络')),
          known: async () => ({ value: { tags }, time }),
          // Changes nothing, but must be given: the model adjusts tags to the day only when
          // withoutToday is present.
          withoutToday: answer => answer,
        },
      )
    const open = openPage()
    await vi.waitFor(() => expect(open.detail.value).toEqual({ tags, distance: undefined }))
    // Moves the clock to 00:01. The next line does not wait, so the tags have to change within the
    // timer itself.
    vi.advanceTimersByTime(3 * minuteMs)
    expect(open.detail.value?.tags).toEqual(tagsThen)
    const reopened = openPage()
    await vi.waitFor(() => expect(reopened.detail.value?.tags).toEqual(tagsThen))
  },
)

test('a kept answer tells how far the place is from where the user is now', async () => {
  const position = gcj02(24, 118)
  const place = { id: '7', placeType: placeKind.spot, name: '近海', position, source: 'test' }
  const spot = (userPosition?: Gcj02) =>
    new PlaceModel<CommonDetail>(
      new PageLife(),
      { ...place, userPosition },
      {
        subject: '7',
        load: () => Promise.reject(new Error('没有网络')),
        known: async () => ({ value: { distance: 786 }, time: new Date() }),
      },
    )
  // The first user is 0.1° of latitude north of the place, about 11 km, which must replace the
  // kept 786 m. Where the user's position is unknown, the old distance must vanish rather than
  // remain.
  const [near, unknown] = [spot(gcj02(24.1, 118)), spot()]
  await vi.waitFor(() => expect(near.detail.value?.distance).toBe(11_081))
  await vi.waitFor(() => expect(unknown.detail.value).toEqual({ distance: undefined }))
})

// `some` is the type for the reviews on the place's own page, `all` for the page of all reviews,
// `written` for a new one. They can differ: a fishing ground is read under 3 but written under 9.
// A reviewType of 0 counts as missing and falls back to the place's own type, here 1.
test.each([
  ['a lake', placeKind.water, 7, { some: 7, all: 7, written: 7 }],
  ['a water that tells no type', placeKind.water, 0, { some: 1, all: 1, written: 1 }],
  ['a fishing ground', placeKind.fishingGround, 9, { some: 3, all: 3, written: 9 }],
  ['a shop', placeKind.shop, 5, { some: 17, all: 5, written: 17 }],
])(
  'reviews of %s are read and written where the server keeps them',
  async (_, placeType, reviewType, types) => {
    const place = open(placeType, { reviewType })
    // The model asks for reviews only once the details have brought the reviewType, hence the
    // wait.
    await vi.waitFor(() => expect(typesAskedFor('/v1/water/commentPage')).toEqual([types.some]))
    // Building it is enough to send the question for all reviews, so the result is not kept.
    new ReviewsModel(new PageLife(), place.reviewed, 'all')
    const review = { rating: 5, content: '水很清', pictures: [], draftId: 'a' }
    await saveReview({ ...reviewSubject(place.reviewed, 'write'), ...review })
    expect(typesAskedFor('/v1/water/commentData')).toEqual([types.some, types.all])
    expect(typesAskedFor('/v1/water/saveComment')).toEqual([types.written])
  },
)
