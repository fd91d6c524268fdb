import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { Reader, Shape } from '../../src/base/values'
import { type PlaceKind, placeKind } from '../../src/common/placeKind'
import { readWaterDetail } from '../../src/waters/area/waterDetail'
import { readFishingGround } from '../../src/waters/ground/fishingGround'
import { readPlaceDetail } from '../../src/waters/place/placeDetail'
import { readSpotDetail } from '../../src/waters/spot/spotDetail'
import { startTestServer } from '../testing'
import { lakes, rivers } from '../world/geography/waters'

interface Field {
  name: string
  /** What the answers held under it, since somebody has begun to look. */
  found?: 'nothing' | 'something'
}
const fields = vi.hoisted(() => new Set<Field>())

vi.mock('../../src/base/values', async load => {
  const values = await load<typeof import('../../src/base/values')>()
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
  server = await startTestServer()
  await server.fishUntilNow()
})
afterAll(() => server.close())

const ofKind = (kind: PlaceKind) => server.places.ofKind(kind).map(({ id }) => id)

const named = [...lakes, ...rivers].filter(({ name }) => name).map(({ id }) => id)

/** How each page asks, and which of its fields only other servers fill. */
const pages = {
  spot: [
    readSpotDetail,
    [['/v1/water/spotDetail', 'waterSpotId', () => ofKind(placeKind.spot)]],
    'city district',
  ],
  water: [readWaterDetail, [['/v1/water/detail', 'waterId', () => named]], ''],
  'fishing ground': [
    readFishingGround,
    [['/v1/water/spotBusinessDetailWater', 'spotBusinessId', () => ofKind(placeKind.fishingGround)]],
    '',
  ],
  'shop or market': [
    readPlaceDetail,
    [
      ['/v1/shop/getShopAddressInfo', 'id', () => ofKind(placeKind.shop)],
      ['/v1/water/detailWetMarket', 'wetMarketId', () => ofKind(placeKind.market)],
    ],
    'city picList cover tag',
  ],
} satisfies Record<string, [Reader<unknown>, [path: string, idName: string, ids: () => number[]][], string]>

test.each(Object.entries(pages))(
  'all that the page of a %s reads is somewhere in the sample world',
  async (_, page) => {
    const [read, questions, others] = page
    const li = server.angler(10001)
    const answers: unknown[] = []
    for (const [path, idName, ids] of questions)
      for (const id of ids())
        answers.push((await li.get(path, { [idName]: id, lat: 24.4546, lon: 118.081 })).data)
    for (const field of fields) field.found = undefined
    for (const answer of answers) expect(read(answer)).toBeDefined()
    const empty = [...fields].filter(({ found }) => found === 'nothing').map(({ name }) => name)
    expect(empty.join(' ')).toBe(others)
  },
)
