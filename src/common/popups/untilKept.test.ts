/*
 * Runs the retry loop with a faked question and a store that fails on demand.
 */
import { expect, test, vi } from 'vitest'
import { askYesOrNo } from './dialogs'
import { untilKept } from './untilKept'

vi.mock('./dialogs', () => ({ askYesOrNo: vi.fn() }))

test('a full phone tries again until there is room, or until the user gives the photo up by the button', async () => {
  const full = new DOMException('no room', 'QuotaExceededError')
  const answer = vi.mocked(askYesOrNo)
  const store = vi.fn(async () => {})
  for (const _ of [1, 2]) store.mockRejectedValueOnce(full)
  // Undefined is a user who only turned away: like true, it leads to another try. Two failures and
  // one success make three calls.
  answer.mockResolvedValueOnce(undefined).mockResolvedValueOnce(true)
  await untilKept(store)
  expect(store).toHaveBeenCalledTimes(3)
  store.mockRejectedValueOnce(full)
  answer.mockResolvedValueOnce(false)
  await expect(untilKept(store)).rejects.toBe(full)
})
