/*
 * Finds out whether the camera may be used, opens one, and leaves the page with either a live
 * picture or a problem and its remedy. Starting, retrying and switching all pass through `run`,
 * which first releases what is on and then hands the opening to `starting`. The signal from there
 * goes down to `openCamera`, so cancelling `starting` ends an attempt under way as well as a
 * camera that already runs. Flash mode and camera index outlast a release, so a page that is seen
 * again continues with the same choices.
 */
import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { clamp } from '../../base/numbers'
import { Latest } from '../../common/loading/Latest'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { requestPermissionWithNotice } from '../../common/popups/permissionNotice'
import { openPermissionSettings } from '../../common/popups/permissionSettings'
import { showToast } from '../../common/popups/toast'
import { whileSeen } from '../../navigation/whileSeen'
import { trueNow } from '../../net/serverClock'
import {
  type Camera,
  type FlashMode,
  findCameras,
  hasLivePicture,
  type LiveCamera,
  openCamera,
} from '../../platform/camera'
import { logError } from '../../platform/log'
import { type PermissionStatus, permissionStatus, watchBrowserPermission } from '../../platform/permissions'
import { imageFileName } from '../imageFileName'
import { CameraFault, type CameraProblem, problemOf, problemTexts } from './cameraProblem'

const flashModes: FlashMode[] = ['auto', 'on', 'off']

const focusTime = 900

/** The camera of one page: on while the user sees the page, off in every other case. */
export class CameraModel {
  live?: LiveCamera
  problem?: CameraProblem
  flashMode: FlashMode = 'auto'
  /** Where the user tapped, both from 0 to 1. */
  focusPoint?: { x: number; y: number }
  readonly taking = new OneAtATime()
  private cameras: Camera[] = []
  private cameraIndex = 0
  /** The camera has run before. Some browsers allow it for this visit, and still say that they would have to ask. */
  private allowed = false
  private readonly starting: Latest

  constructor(
    private readonly life: PageLife,
    private readonly use: keyof typeof problemTexts,
  ) {
    this.starting = new Latest(life)
    makeModel<this, 'use'>(this, {
      live: observableRef,
      problem: observableRef,
      focusPoint: observableRef,
      use: false,
    })
    let ask = true
    whileSeen(life, () => {
      // Only the first start asks for the permission. After a refusal the user has a button for that.
      void this.start(ask)
      ask = false
      // Called whenever the page is no longer seen. It is passed without its object, as `lose` is
      // below, so both rely on `makeModel` binding them.
      return this.release
    })
    // Does nothing while there is no problem, so a running camera isn't restarted when the
    // browser's permission changes.
    const allowed = () => this.problem && void this.start(false)
    void watchBrowserPermission('camera', allowed, life.signal)
  }

  get canSwitch() {
    return this.cameras.length > 1
  }

  get retryLabel(): string {
    return problemTexts[this.use].retry
  }

  retry() {
    return this.start(true)
  }

  private start(ask: boolean) {
    return this.run(signal => this.open(ask, signal), '相机初始化失败')
  }

  private async run(open: (signal: AbortSignal) => Promise<LiveCamera>, failure: string) {
    this.release()
    this.problem = undefined
    await this.starting.run(
      open,
      live => {
        this.live = live
        this.allowed = true
        // The new camera doesn't know the chosen mode yet, so the light is set again after every
        // opening.
        void this.light()
      },
      error => {
        // The next start then checks the permission afresh, which may have been withdrawn
        // meanwhile.
        this.allowed = false
        this.problem = problemOf(error, failure, problemTexts[this.use].notStarted)
      },
    )
  }

  private async open(ask: boolean, signal: AbortSignal): Promise<LiveCamera> {
    const texts = problemTexts[this.use]
    if (!hasLivePicture()) throw new CameraFault(texts.noLivePicture, 'systemCamera')
    const status = await this.permission(ask)
    // The question can stay open for long. If the page has gone by the time of the answer, this
    // ends the attempt before a camera is opened.
    signal.throwIfAborted()
    if (status !== 'granted' && status !== 'limited')
      throw new CameraFault(texts[status], status === 'permanentlyDenied' ? 'settings' : 'retry')
    const cameras = await findCameras()
    signal.throwIfAborted()
    // After an `await` the code is outside any MobX action, so the change needs one of its own.
    runInAction(() => {
      this.cameras = cameras
    })
    // The list may have become shorter: with index 1 and a single camera left, the first is taken.
    // An empty list ends in the fault below, which has no remedy.
    const camera = cameras[this.cameraIndex] ?? cameras[0]
    if (!camera) throw new CameraFault(texts.missing)
    return this.turnOn(camera, signal)
  }

  private async permission(ask: boolean): Promise<PermissionStatus> {
    if (this.allowed) return 'granted'
    // Without `ask` the state is merely read, so no dialog appears when the user returns to the
    // page.
    return ask ? requestPermissionWithNotice('camera') : permissionStatus('camera')
  }

  private turnOn({ id }: Camera, signal: AbortSignal) {
    return openCamera(id, { photos: this.use !== 'scan', lost: this.lose, signal })
  }

  private lose() {
    this.release()
    this.problem = { text: '相机已断开', remedy: 'retry' }
  }

  private release() {
    // Comes first, so that an opening still under way can't set `live` again after it has been
    // cleared.
    this.starting.cancel()
    this.live = undefined
    this.focusPoint = undefined
  }

  async switchCamera() {
    if (!this.canSwitch || !this.live) return
    const before = this.cameraIndex
    // Goes round: with two cameras 0 becomes 1, and 1 becomes 0. `run` reports a failure through
    // `problem` instead of throwing, so that is what decides below whether the old index returns.
    this.cameraIndex = (before + 1) % this.cameras.length
    await this.run(signal => this.turnOn(this.cameras[this.cameraIndex]!, signal), '切换摄像头失败')
    if (this.problem) this.cameraIndex = before
  }

  cycleFlashMode() {
    this.setFlashMode(flashModes[(flashModes.indexOf(this.flashMode) + 1) % flashModes.length]!)
  }

  setFlashMode(mode: FlashMode) {
    this.flashMode = mode
    void this.light()
  }

  private async light() {
    // Lit steadily for `on` alone; `auto` reaches the camera with `takePhoto`. A failure is logged
    // and the picture stays.
    await this.live?.setLight(this.flashMode === 'on').catch(error => logError('闪光灯设置失败', error))
  }

  async focusAt(x: number, y: number) {
    if (!this.live?.canFocus) return
    const point = { x: clamp(x, 0, 1), y: clamp(y, 0, 1) }
    this.focusPoint = point
    await this.live.focusOn(point.x, point.y).catch(error => logError('对焦失败', error))
    // Counts from when focusing has ended, even if it failed, so the mark stays for 900 ms beyond
    // that.
    this.life.after(focusTime, () => this.endFocus(point))
  }

  private endFocus(point: CameraModel['focusPoint']) {
    // Compares the object, not its numbers: a second tap sets a new point, which the first tap's
    // timer must leave alone. This works because `focusPoint` is observed by reference and isn't
    // wrapped.
    if (this.focusPoint === point) this.focusPoint = undefined
  }

  /** Nothing while another photo is being taken, or when it failed. */
  takePhoto(): Promise<File | undefined> {
    return this.taking.run(async () => {
      // Remembered for the whole shot, as `live` may be released or replaced meanwhile. A failure
      // is then logged, but the user isn't told about a camera that was turned off.
      const { live } = this
      if (!live) return undefined
      try {
        const photo = await live.takePhoto(this.flashMode)
        const name = await imageFileName(`photo_${Date.now()}`, photo)
        // The phone's clock may be wrong, and a catch takes its time from the photo.
        const about = { type: photo.type, lastModified: trueNow() }
        return this.life.open ? new File([photo], name, about) : undefined
      } catch (error) {
        logError('拍照失败', error)
        if (this.live === live) showToast('拍照失败，请稍后重试')
        return undefined
      }
    })
  }

  openSettings() {
    return openPermissionSettings('相机')
  }
}
