/*
 * Checks which correction types a kind of place is offered, and follows one correction from typing
 * through a failed sending to a successful one. The form is opened three times for the same place,
 * since what it finds on opening shows whether the draft was kept or cleared. Only the sending and
 * the dialogs are mocked.
 */
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { sendReport } from '../../community/userReports'
import { ApiException } from '../../net/errors'
import { placeKind } from '../../shared/placeKind'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { correctionTypesFor } from './correctionTypes'
import { PlaceFeedbackModel } from './PlaceFeedbackModel'

vi.mock('../../community/userReports', () => ({ sendReport: vi.fn() }))
vi.mock('../../common/popups/dialogs', () => ({}))
const send = vi.mocked(sendReport)

beforeEach(async () => {
  await openPreferences(memoryStorage())
  // Only timeouts are faked: the test decides when the 1500 ms before closing are over, while
  // other scheduling goes on by itself.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => {
  vi.useRealTimers()
  send.mockReset()
})

test('each kind is asked for what can be wrong with it', () => {
  const labels = (reviewType: number) => correctionTypesFor(reviewType).map(({ label }) => label)
  expect(labels(placeKind.shop)).toEqual([
    '基础信息',
    '位置标注',
    '联系方式',
    '设施服务',
    '更新照片',
    '已关闭',
    '其他问题',
  ])
  // 'other' is offered whatever the number, so the model's fallback to the first type finds one.
  expect([placeKind.levelStation, 11, 99].map(labels)).toEqual([['其他问题'], ['其他问题'], ['其他问题']])
})

test('only the chosen type goes out, once, and what was typed stays until it has', async () => {
  const close = vi.fn()
  const place = { id: '18001', reviewType: 18, name: '第八市场' }
  const open = () => PlaceFeedbackModel.open(new PageLife(close), place)
  const left = await open()
  left.change('phone', '0592-1234567')
  left.choose(left.types.find(({ id }) => id === 'time_fee')!)
  left.change('openTimeStart', '05:30')
  left.change('fee', '免费')
  // Blanks alone don't count as a description.
  left.describe('  ')
  expect(left.canSubmitFeedback).toBe(false)
  left.describe('早市更早')
  send.mockRejectedValueOnce(new ApiException('', 500))
  await left.submit()
  const report = { type: 7, sid: '18001', subType: 18, options: '时间收费', attach1: '免费' }
  // An opening time without its end is no range, so `attach` stays empty; the fee keeps its own
  // slot, `attach1`.
  expect(send.mock.lastCall?.[0]).toMatchObject({ ...report, attach: '' })

  const model = await open()
  expect([model.description, model.type.id, model.told('phone')]).toEqual([
    '早市更早',
    'time_fee',
    '0592-1234567',
  ])
  model.change('openTimeEnd', '18:00')
  send.mockClear()
  // Two calls at once and one after the success must together make a single report.
  await Promise.all([model.submit(), model.submit()])
  await model.submit()
  expect(send.mock.calls).toEqual([[expect.objectContaining({ ...report, attach: '05:30-18:00' })]])
  await vi.advanceTimersByTimeAsync(1500)
  expect(close).toHaveBeenCalledWith(true)
  expect((await open()).description).toBe('')
})
