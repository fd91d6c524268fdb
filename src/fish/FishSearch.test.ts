/*
 * Tests FishSearch against a replaced apiGet, whose answers each test sets through server.answer.
 * One test holds answers back to deliver them in the wrong order, the other makes the network fail
 * after a dictionary has been kept.
 */
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../common/PageLife'
import { networkFailure } from '../net/errors'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { fetchFishDictionary, findLastDictionary } from './api'
import { FishSearch } from './FishSearch'

/**
 * Vitest moves vi.mock above the imports, so the object that its factory uses has to be hoisted as
 * well.
 */
const server = vi.hoisted(() => ({ answer: async (_path: string, _params: object): Promise<unknown> => [] }))
vi.mock('../net/api', () => ({
  apiGet: async (path: string, params: object) => ({ code: 100, data: await server.answer(path, params) }),
}))

const carps = [
  { id: '101', fishName: '鲫鱼', localCommonNames: '鲫瓜子,喜头' },
  { id: '102', fishName: '鲤鱼', localCommonNames: '' },
]
let search: FishSearch
const found = () => search.found.value?.map(({ fishName }) => fishName)

beforeEach(async () => {
  await openPreferences(memoryStorage())
  search = new FishSearch(new PageLife())
})
afterEach(() => void vi.useRealTimers())

test('the typed name decides the results, whatever answer comes last', async () => {
  // Only these two timers are faked; whatever else the code waits for runs as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const answers = new Map<unknown, (found: object[]) => void>()
  server.answer = (_, { keyword }: { keyword?: string }) =>
    new Promise(resolve => answers.set(keyword, resolve))
  // A single letter is too short to search for, and 鲫 gets only 100 ms before 鲫瓜 takes its place.
  // So of four texts just 鲤 and 鲫瓜 reach the server.
  for (const text of ['a', '鲤', '鲫', '鲫瓜']) {
    search.type(text)
    await vi.advanceTimersByTimeAsync(text === '鲫' ? 100 : 600)
  }
  expect([...answers.keys()]).toEqual(['鲤', '鲫瓜'])
  // The newer question is answered first; the late answer for 鲤 must not replace its result.
  answers.get('鲫瓜')?.([carps[0]!])
  answers.get('鲤')?.([carps[1]!])
  await vi.advanceTimersByTimeAsync(0)
  expect(found()).toEqual(['鲫鱼'])

  // setText does not search by itself, so the earlier result stays until the field is emptied.
  search.setText('鲫瓜子')
  expect(found()).toEqual(['鲫鱼'])
  search.setText('')
  expect(search.found.status).toBe('idle')
})

test('without a network the kept dictionary answers, by local names, too', async () => {
  server.answer = async () => ({ hotList: null, allList: [...carps, { fishName: 'without an id' }] })
  await fetchFishDictionary()
  // The test waits until the dictionary can be read back, because the next step cuts the network
  // off.
  await vi.waitFor(async () => expect(await findLastDictionary()).toBeDefined())
  server.answer = async () => {
    throw networkFailure()
  }
  // 喜头 is the second local name of 鲫鱼, so a match on fishName alone would not find it. submit
  // searches at once instead of waiting for the typing pause.
  search.type('喜头')
  search.submit()
  await vi.waitFor(() => expect(found()).toEqual(['鲫鱼']))
  expect(search.found.since).toBeDefined()
})
