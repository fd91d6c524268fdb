import { beforeEach, expect, test, vi } from 'vitest'
import { readyPage } from '../../navigation/page'
import { pageStack, push } from '../../navigation/stack'
import { learnServerTime } from '../../net/serverClock'
import { findCameras, type LiveCamera, openCamera } from '../../platform/camera'
import { CameraModel } from './CameraModel'

/** The phone's own camera plugin, as it describes itself. */
const plugin = vi.hoisted(() => ({ checkPermissions: vi.fn(), requestPermissions: vi.fn() }))
/**
 * Holds the listener that the model's page registers, so calling `app.changed(false)` plays the
 * app going to the background. It is hoisted because Vitest moves `vi.mock` calls above the rest
 * of the module.
 */
const app = vi.hoisted(() => ({ changed: (_inFront: boolean) => {} }))
vi.mock('@capacitor/core', async original => ({
  ...(await original<object>()),
  Capacitor: { isNativePlatform: () => true },
}))
vi.mock('@capacitor/camera', () => ({ Camera: plugin }))
vi.mock('../../platform/log')
vi.mock('../../common/popups/dialogs', () => ({}))
vi.mock('../../platform/appState', () => ({
  onAppState: (changed: typeof app.changed) => {
    app.changed = changed
    return () => {}
  },
}))
vi.mock('../../platform/camera', () => ({
  hasLivePicture: () => true,
  findCameras: vi.fn(),
  openCamera: vi.fn(),
}))

const pushAnother = () => void push(readyPage<Record<never, never>>(() => null))
/**
 * Real time, as no timers are faked: 20 ms let the chain of permission, camera list and opening
 * run through.
 */
const settled = () => new Promise(resolve => setTimeout(resolve, 20))
const state = (camera: string) => ({ camera, photos: 'granted' })
/** The cameras that are on. */
const lit = new Set<string>()
const takePhoto = vi.fn(async () => new Blob(['photo'], { type: 'image/jpeg' }))

beforeEach(() => {
  lit.clear()
  takePhoto.mockClear()
  // Covers the page that the test before may have left on top, so its camera goes off and doesn't
  // join in here.
  pushAnother()
  plugin.checkPermissions.mockReset().mockResolvedValue(state('granted'))
  plugin.requestPermissions.mockReset()
  vi.mocked(findCameras).mockResolvedValue(['back', 'front'].map(id => ({ id, name: id })))
  vi.mocked(openCamera)
    .mockReset()
    .mockImplementation(async (id, { signal }) => {
      lit.add(id)
      signal.addEventListener('abort', () => lit.delete(id))
      return { takePhoto, setLight: async () => {} } as Partial<LiveCamera> as LiveCamera
    })
})

function open() {
  pushAnother()
  const { life } = pageStack.top!
  return { life, camera: new CameraModel(life, 'photo') }
}

test('the camera is on only while its page is seen', async () => {
  const { life } = open()
  await settled()
  // Copied at each step, since `lit` itself goes on changing.
  const seen = [[...lit]]
  const change = async (what: () => unknown) => {
    what()
    await settled()
    seen.push([...lit])
  }
  await change(() => app.changed(false))
  await change(() => app.changed(true))
  await change(pushAnother)
  await change(() => pageStack.back())
  await change(() => life.close())
  expect(seen).toEqual([['back'], [], ['back'], [], ['back'], []])
})

test('a refusal says what helps, and whoever allows it in the settings finds the camera', async () => {
  plugin.checkPermissions.mockResolvedValue(state('prompt'))
  // This answer may be asked about again, so the remedy is a retry; the plain `denied` below leads
  // to the settings.
  plugin.requestPermissions.mockResolvedValueOnce(state('prompt-with-rationale'))
  const { camera } = open()
  await settled()
  expect(camera.problem).toEqual({ text: '相机权限被拒绝\n无法使用拍照功能', remedy: 'retry' })

  plugin.requestPermissions.mockResolvedValueOnce(state('denied'))
  await camera.retry()
  expect(camera.problem).toEqual({ text: '相机权限被永久拒绝\n请在设置中手动开启', remedy: 'settings' })

  plugin.checkPermissions.mockResolvedValue(state('granted'))
  app.changed(false)
  app.changed(true)
  await settled()
  expect([camera.problem, [...lit]]).toEqual([undefined, ['back']])
  // Once for the first start and once for the retry: coming back to the front just reads the
  // state.
  expect(plugin.requestPermissions).toHaveBeenCalledTimes(2)
})

test('a question without an answer holds nobody up', async () => {
  plugin.checkPermissions.mockResolvedValue(state('prompt'))
  let answer = (_: unknown) => {}
  plugin.requestPermissions.mockReturnValue(new Promise(resolve => (answer = resolve)))
  const { life } = open()
  await settled()
  life.close()
  // The answer comes after the page has closed, so the model must stop between the permission and
  // the opening.
  answer(state('granted'))
  await settled()
  expect(openCamera).not.toHaveBeenCalled()
})

test('a camera that is missing, busy or fails at a change is named', async () => {
  vi.mocked(findCameras).mockResolvedValueOnce([])
  const { camera } = open()
  await settled()
  expect(camera.problem?.text).toBe('未找到可用的相机')

  vi.mocked(openCamera).mockRejectedValueOnce(new DOMException('Could not start', 'NotReadableError'))
  await camera.retry()
  expect(camera.problem?.text).toBe('相机初始化失败: 相机正被其他应用使用')

  // Succeeds and turns on the back camera, which `switchCamera` needs before it does anything.
  await camera.retry()
  vi.mocked(openCamera).mockRejectedValueOnce(new Error('没有响应'))
  await camera.switchCamera()
  expect(camera.problem?.text).toBe('切换摄像头失败: 没有响应')
  // The failed change has put the index back from 1 to 0, so the retry lights the back camera.
  await camera.retry()
  expect([...lit]).toEqual(['back'])
  await camera.switchCamera()
  expect([...lit]).toEqual(['front'])
})

test('two quick presses take one photo', async () => {
  const { camera } = open()
  await settled()
  const photos = await Promise.all([camera.takePhoto(), camera.takePhoto()])
  expect(photos.map(photo => photo?.type)).toEqual(['image/jpeg', undefined])
  expect(takePhoto).toHaveBeenCalledOnce()
})

test('a photo has the right hour, also where the clock of the phone is off', async () => {
  const { camera } = open()
  await settled()
  const inAYear = Date.now() + 365 * 86_400_000
  learnServerTime(new Date(inAYear).toUTCString(), 0)
  const photo = await camera.takePhoto()
  // Takes back the year that was learned above, as the server clock is shared beyond this model.
  learnServerTime(new Date().toUTCString(), 0)
  // The learned time has whole seconds and the photo takes a moment, hence the tolerance of ten
  // seconds.
  expect(Math.abs(photo!.lastModified - inAYear)).toBeLessThan(10_000)
})
