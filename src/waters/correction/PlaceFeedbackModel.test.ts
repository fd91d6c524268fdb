import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { placeKind } from '../../common/placeKind'
import { sendReport } from '../../community/userReports'
import { ApiException } from '../../net/errors'
import { correctionTypesFor } from './correctionTypes'
import { PlaceFeedbackModel } from './PlaceFeedbackModel'

vi.mock('../../community/userReports', () => ({ sendReport: vi.fn() }))
vi.mock('../../common/popups/dialogs', () => ({}))
const send = vi.mocked(sendReport)

beforeEach(() => vi.useFakeTimers())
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
  expect([placeKind.levelStation, 11, 99].map(labels)).toEqual([['其他问题'], ['其他问题'], ['其他问题']])
})

test('a ban that ends before it starts is not sent', async () => {
  const model = new PlaceFeedbackModel(new PageLife(), { id: '8001', reviewType: 8, name: '白城礁石' })
  model.choose(model.types.find(({ id }) => id === 'fishing_ban')!)
  model.describe('施工')
  model.change('banEndDate', '2026-05-01')
  model.change('banStartDate', '2026-06-01')
  await model.submit()
  expect(send).not.toHaveBeenCalled()
  model.change('banEndDate', '2026-06-01')
  await model.submit()
  expect(send).toHaveBeenCalledTimes(1)
})

test('a correction keeps its words when it fails, and goes out once with the fields of its type', async () => {
  const close = vi.fn()
  const model = new PlaceFeedbackModel(new PageLife(close), { id: '18001', reviewType: 18, name: '第八市场' })
  model.change('name', '八市')
  model.choose(model.types.find(({ id }) => id === 'time_fee')!)
  model.change('openTimeStart', '05:30')
  model.change('fee', '免费')
  model.describe('  ')
  expect(model.canSubmitFeedback).toBe(false)
  model.describe('早市更早')

  send.mockRejectedValueOnce(new ApiException('', 500))
  await model.submit()
  expect([model.description, model.canSubmitFeedback]).toEqual(['早市更早', true])
  model.change('openTimeEnd', '18:00')
  await Promise.all([model.submit(), model.submit()])
  await model.submit()
  expect(send).toHaveBeenCalledTimes(2)
  expect(send.mock.calls.map(([{ attach, attach1, attach2 }]) => [attach, attach1, attach2])).toEqual([
    ['', '免费', ''],
    ['05:30-18:00', '免费', ''],
  ])
  expect(send.mock.lastCall?.[0]).toMatchObject({ type: 7, sid: '18001', subType: 18, options: '时间收费' })
  await vi.advanceTimersByTimeAsync(1500)
  expect(close).toHaveBeenCalledWith(true)
})
