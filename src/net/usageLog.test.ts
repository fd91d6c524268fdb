/*
 * Drives the queue of `reportRetentionEvent` by hand: the mocked `apiRequest` parks each request
 * in `asked`, and the test decides when and how it ends. One long test, since the queue is module
 * state that starts behind `startupDone`.
 */
import { expect, test, vi } from 'vitest'
import { endStartup } from '../platform/startupDone'
import { reportRetentionEvent } from './usageLog'

let isAgreed = false
vi.mock('../store/agreement', () => ({ isPrivacyAgreed: () => isAgreed }))

const asked: { title: string; answer: (code?: number) => void }[] = []
vi.mock('./api', () => ({
  // An answer without a code rejects like a broken line; one with a code resolves.
  apiRequest: (_: string, { title }: { title: string }) =>
    new Promise((done, fail) =>
      asked.push({ title, answer: code => (code ? done({ code, msg: '' }) : fail(new Error('line'))) }),
    ),
}))

test('events go one at a time, after the start, and one that fails holds up no other', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const titles = () => asked.map(({ title }) => title)
  reportRetentionEvent('a', '同意之前')
  isAgreed = true
  for (const title of ['一', '', '二', '三']) reportRetentionEvent('a', title)
  await Promise.resolve()
  expect(titles()).toEqual([])
  endStartup()
  await vi.waitFor(() => expect(titles()).toEqual(['一']))
  asked[0]!.answer()
  await vi.waitFor(() => expect(titles()).toEqual(['一', '二']))
  asked[1]!.answer(500)
  await vi.waitFor(() => expect(titles()).toEqual(['一', '二', '三']))
  expect(warn).toHaveBeenCalledTimes(2)
  // Queued while agreed, but its turn comes after the agreement is gone, so the second check in
  // `sendRetentionLog` drops it.
  reportRetentionEvent('a', '四')
  isAgreed = false
  asked[2]!.answer(100)
  await new Promise(resolve => setTimeout(resolve))
  expect(asked).toHaveLength(3)
})
