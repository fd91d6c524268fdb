import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { Reader, Shape } from '../../src/base/readers'
import { byKind, type PlaceKind, placeKind } from '../../src/shared/placeKind'
import { readWaterDetail } from '../../src/waters/area/waterDetail'
import { readFishingGround } from '../../src/waters/ground/fishingGround'
import { readPlaceDetail } from '../../src/waters/place/placeDetail'
import { readSpotDetail } from '../../src/waters/spot/spotDetail'
import { readLevelDetail } from '../../src/waters/stations/waterLevel'
import { readQualityStation } from '../../src/waters/stations/waterQuality'
import { startTestServer } from '../server.testing'
import { lakes, rivers } from '../world/geography/waters'

interface Field {
  name: string
  /** Whether any answer that was read so far has held something under this name. */
  found?: 'nothing' | 'something'
}
const fields = vi.hoisted(() => new Set<Field>())

vi.mock('../../src/base/readers', async load => {
  const values = await load<typeof import('../../src/base/readers')>()
  const watched = ([name, reader]: [string, Reader<unknown>]) => {
    const field: Field = { name }
    fields.add(field)
    const read = (value: unknown) => {
      const result = reader(value)
      const isEmpty = result === undefined || (Array.isArray(result) && result.length === 0)
      if (value !== undefined && !isEmpty) field.found = 'something'
      else field.found ??= 'nothing'
      return result
    }
    return [name, Object.assign(read, reader)]
  }
  return {
    ...values,
    record: (shape: Shape) => values.record(Object.fromEntries(Object.entries(shape).map(watched))),
  }
})
vi.mock('../../src/common/popups/dialogs', () => ({}))

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  // A morning with a thunderstorm ahead: at a quiet hour no page has a warning to read.
  server = await startTestServer({ now: () => Date.parse('2026-07-20T10:20:00+08:00') })
  await server.fishUntilNow()
})
afterAll(() => server.close())

type Li = ReturnType<typeof server.angler>

interface Page {
  read: Reader<unknown>
  ask(li: Li, id: number): Promise<{ data?: unknown }>
}

const here = { lat: 24.4546, lon: 118.081 }
const spotPage: Page = {
  read: readSpotDetail,
  ask: (li, waterSpotId) => li.get('/v1/water/spotDetail', { waterSpotId, ...here }),
}

/** What the page of each kind of place asks the server; missing where a place of this kind has no answer of its own. */
const pages = byKind<Page | undefined>({
  [placeKind.water]: {
    read: readWaterDetail,
    ask: (li, waterId) => li.get('/v1/water/detail', { waterId, ...here }),
  },
  [placeKind.spot]: spotPage,
  [placeKind.bridge]: spotPage,
  [placeKind.fishingGround]: {
    read: readFishingGround,
    ask: (li, spotBusinessId) => li.get('/v1/water/spotBusinessDetailWater', { spotBusinessId, ...here }),
  },
  [placeKind.shop]: {
    read: readPlaceDetail,
    ask: (li, id) => li.get('/v1/shop/getShopAddressInfo', { id, ...here }),
  },
  [placeKind.market]: {
    read: readPlaceDetail,
    ask: (li, wetMarketId) => li.get('/v1/water/detailWetMarket', { wetMarketId, ...here }),
  },
  [placeKind.qualityStation]: {
    read: readQualityStation,
    ask: (li, id) => li.get('/v1/water/waterQualityDetail', { id }),
  },
  [placeKind.levelStation]: {
    read: readLevelDetail,
    ask: (li, code) => li.post('/v1/greatWater/detail', { code, dayType: 7 }),
  },
  [placeKind.tideStation]: undefined,
  [placeKind.catch]: undefined,
  [placeKind.marker]: undefined,
})

/** Fields that only other servers fill. */
const filledElsewhere = new Map<Reader<unknown>, string>([
  [readSpotDetail, 'city district'],
  [readFishingGround, 'city district'],
  [readPlaceDetail, 'city picList cover tag'],
])

/**
 * No ice lies there in that season, no heavy rain falls, no sample place is closed for a time, and none lies beside a closed
 * river.
 */
const emptyThatDay = ['warning', 'rain', 'closure', 'fishingRule']

const namedWaters = [...lakes, ...rivers].filter(({ name }) => name)
const idsOf = (kind: PlaceKind) =>
  (kind === placeKind.water ? namedWaters : server.places.ofKind(kind)).map(({ id }) => id)

const readers = new Set(Object.values(pages).flatMap(page => page?.read ?? []))
const cases = [...readers].map(read => {
  const kinds = Object.entries(placeKind).filter(([, kind]) => pages[kind]?.read === read)
  return { read, names: kinds.map(([name]) => name).join(' or '), kinds: kinds.map(([, kind]) => kind) }
})

test.each(cases)(
  'all that the page of a $names reads is somewhere in the sample world',
  async ({ read, kinds }) => {
    const li = server.angler(10001)
    const answers: unknown[] = []
    for (const kind of kinds)
      for (const id of idsOf(kind)) answers.push((await pages[kind]!.ask(li, id)).data)
    for (const field of fields) field.found = undefined
    for (const answer of answers) expect(read(answer)).toBeDefined()
    const empty = [...fields]
      .filter(({ name, found }) => found === 'nothing' && !emptyThatDay.includes(name))
      .map(({ name }) => name)
    expect(empty.join(' ')).toBe(filledElsewhere.get(read) ?? '')
  },
)
