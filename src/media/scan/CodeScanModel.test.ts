/*
 * Runs `CodeScanModel` with a camera that is live from the start and a reader whose answers each
 * test sets. `open` makes a page life that notes its result in `closed` and then ends, so a found
 * code also closes the reader.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { CodeScanModel } from './CodeScanModel'

const live = { frame: async () => ({}) as ImageBitmap }
vi.mock('../../platform/log')
vi.mock('../camera/CameraModel', () => ({
  CameraModel: class {
    live = live
    setFlashMode() {}
  },
}))

const reader = { readFrame: vi.fn(), readPhoto: vi.fn(), close: vi.fn() }
const closed = vi.fn()
const photo = new File([], 'code.png')

beforeEach(() => {
  reader.readFrame.mockReset().mockResolvedValue([])
  reader.readPhoto.mockReset()
  closed.mockReset()
  popups.hideToast()
})

function open() {
  const life: PageLife = new PageLife(result => {
    closed(result)
    life.end()
  })
  return { life, model: new CodeScanModel(life, reader) }
}

test('the first code that has a text ends the search, once', async () => {
  // The first frame holds nothing, so the loop has to look again. Then ' ' is passed over as
  // blank, ' 海图 ' is trimmed and wins, and '航道图' comes too late.
  reader.readFrame.mockResolvedValueOnce([]).mockResolvedValue([' ', ' 海图 ', '航道图'])
  const { model } = open()
  await vi.waitFor(() => expect(closed).toHaveBeenCalled())
  // This picture would give a text too, but the page has its result by now.
  reader.readPhoto.mockResolvedValue(['late'])
  await model.recognise(photo)
  expect(closed.mock.calls).toEqual([['海图']])
  expect(reader.close).toHaveBeenCalled()
})

test.each([
  [[], '未识别到二维码或条形码'],
  [[' '], '未识别到有效内容'],
  [new Error('图片已损坏'), '相册识别失败: 图片已损坏'],
])('a picture with %s is no end', async (found, told) => {
  reader.readPhoto.mockImplementation(async () => {
    if (found instanceof Error) throw found
    return found
  })
  const { life, model } = open()
  await model.recognise(photo)
  expect([popups.toast?.text, popups.busy, closed.mock.calls]).toEqual([told, [], []])
  // No code has closed the page, so the watching of the camera has to be ended by hand.
  life.end()
})
