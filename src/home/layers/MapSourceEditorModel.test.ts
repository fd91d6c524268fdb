/*
 * Runs the editor model against a fake server that records what is saved and answers scans with a
 * prepared object. The scanner page, the sign-in and the dialogs are replaced as well, so a call
 * to `scan` or `saveMapSource` runs through without a user. Results are read from the form, the
 * toast and the list of saved sources.
 */
import 'fake-indexeddb/auto'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { MapSourceEditorModel, openSourceForm } from './MapSourceEditorModel'

/**
 * Vitest moves `vi.mock` above the imports, so whatever the factories use has to be hoisted with
 * them.
 */
const server = vi.hoisted(() => ({ saved: [] as object[], scanned: {} as object }))
vi.mock('./api', () => ({
  saveFisherMap: async (source: object) => void server.saved.push(source),
  scanFisherMapCode: async () => server.scanned,
}))

vi.mock('../../common/popups/dialogs', () => ({}))
// Stands in for the scanner: opening its page yields a code at once.
vi.mock('../../navigation/stack', () => ({ push: async () => 'code' }))
vi.mock('../../navigation/requireSignIn', () => ({ requireSignIn: async () => true }))

const sound = 'https://tiles{serverpart}.example.com/{z}/{x}/{y}.png'
const closed = vi.fn()
const open = async (id?: string) => new MapSourceEditorModel(new PageLife(closed), await openSourceForm(id))

// `server.scanned` is not reset, so each test that scans sets its own. The toast is hidden lest
// one from an earlier test pass for a new one.
beforeEach(async () => {
  await openPreferences(memoryStorage())
  server.saved = []
  closed.mockReset()
  popups.hideToast()
})

describe('a base map of the user’s own', () => {
  test.each([
    ['', sound, '请输入图源名称'],
    ['海图', ' ', '请输入瓦片地址'],
    ['海图', 'https://tiles.example.com/{z}/{x}.png', '瓦片地址需包含 {x}、{y}、{z}'],
    ['海图', 'file:///tiles/{z}/{x}/{y}', '瓦片地址需以 http 或 https 开头'],
    ['海图', 'javascript:alert(1)//{z}/{x}/{y}', '瓦片地址需以 http 或 https 开头'],
    ['海图', 'https://{z}:{x}:{y}', '瓦片地址格式不正确'],
    ['海图', 'https://{s}.example.com/{z}/{x}/{y}.png', '无法识别 {s}，只能用 {x}、{y}、{z}、{serverpart}'],
  ])('is not sent as "%s" with "%s"', async (name, address, problem) => {
    const model = await open()
    model.change({ name, tileUrl: address })
    await model.saveMapSource()
    expect(popups.toast?.text).toBe(problem)
    expect(server.saved).toEqual([])
  })

  // A new form spans 0 to 20. A minimum of 21 lifts the maximum to 21, then a maximum of 5 pulls
  // the minimum down to 5.
  test('keeps its zoom levels in order, whichever end moves', async () => {
    const model = await open()
    model.setZoomMin(21)
    expect(model.form.zoomMax).toBe(21)
    model.setZoomMax(5)
    expect(model.form.zoomMin).toBe(5)
  })

  test('is saved at once from a complete code', async () => {
    // Untidy on purpose: the type has capitals and a trailing space, one zoom is a string, and the
    // two are swapped, yet 3 to 18 is saved.
    server.scanned = { name: '海图', tileUrl: sound, coordinateType: 'GCJ02 ', zoomMin: 18, zoomMax: '3' }
    await (await open()).scan()
    expect(server.saved).toMatchObject([
      { name: '海图', tileUrl: sound, coordinateType: 'gcj02', zoomMin: 3, zoomMax: 18, id: undefined },
    ])
    expect(closed).toHaveBeenCalled()
  })

  // The id 1001 makes the form count as an existing source, so even a complete code waits for
  // `saveMapSource`. Scanning does not touch the id.
  test('that is being changed takes a code into its form, and keeps what is stored until it is saved', async () => {
    server.scanned = { name: '海图', tileUrl: sound }
    const model = await open('1001')
    await model.scan()
    expect([model.form.name, server.saved, popups.toast?.text]).toEqual(['海图', [], '已解析二维码内容'])
    await model.saveMapSource()
    expect(server.saved).toMatchObject([{ id: '1001', name: '海图' }])
  })

  test.each([
    ['without an address', { name: '海图', zoomMin: 99 }, '已解析二维码内容'],
    [
      'with a foreign scheme',
      { name: '海图', tileUrl: 'ftp://a.cn/{z}/{x}/{y}' },
      '瓦片地址需以 http 或 https 开头',
    ],
    ['with a wrong type', { name: '海图', tileUrl: sound, tileSize: 'large' }, '已解析二维码内容'],
  ])('only fills the form from a code %s', async (_, scanned, told) => {
    server.scanned = scanned
    const model = await open()
    await model.scan()
    expect(model.form.name).toBe('海图')
    // A scanned 99 is clamped to 22, above the default maximum of 20, so the ends are swapped to
    // 20 and 22.
    expect(model.form.zoomMin).toBeLessThanOrEqual(model.form.zoomMax)
    expect(popups.toast?.text).toBe(told)
    expect(server.saved).toEqual([])
  })
})
