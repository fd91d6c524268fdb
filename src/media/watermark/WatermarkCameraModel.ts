import { observableRef, when } from 'mobx'
import { minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { pause } from '../../common/pause'
import { showToast } from '../../common/popups/toast'
import { currentLocation } from '../../location/currentLocation'
import type { LocationFix, PlaceNames } from '../../location/locationFix'
import { getCurrentLocation } from '../../location/locationService'
import { shareMove, shareWithNames } from '../../location/shareLocation'
import { push } from '../../navigation/stack'
import { disputedTime, trueNow } from '../../net/serverClock'
import { CameraModel } from '../camera/CameraModel'
import { watermarkEditorPage, watermarkPreviewPage } from '../pages'
import { layOutStamp, type Measure } from './stampLayout'
import { unsavedShot } from './unsavedShot'
import { firstSettings, type Shot, type WatermarkSettings } from './watermarkSettings'

type Place = Omit<Shot, 'time'>

export interface WatermarkCameraProps {
  /** The place that the stamp names; missing for where the user is. */
  place?: Pick<Shot, 'position' | 'address'>
  stampDragAllowed: boolean
}

/** With province and city, where the address leaves them out: many towns have a 中山路. */
function wholeAddress({ province, city, district, address = '' }: PlaceNames): string {
  const missing = [province, city, district].filter(name => name && !address.includes(name))
  return [...new Set(missing), address].join('')
}

/** Milliseconds for which a measured place is that of a photo, and after which the phone is asked anew. */
const holds = 30_000
const silence = 10_000
/** Milliseconds that a photo waits for the name of its place. */
const patience = 3000

async function locate() {
  const fix = await getCurrentLocation({ shortTimeout: false, allowIpFallback: false })
  if (!fix) return
  if (currentLocation.fix?.address) shareMove(fix)
  else await Promise.race([shareWithNames(fix), pause(patience)])
}

export class WatermarkCameraModel {
  readonly camera: CameraModel
  settings: WatermarkSettings = firstSettings
  private now = new Date(trueNow())
  /** Where the user surely is now. The stamp shall prove where a photo was taken. */
  private here?: LocationFix = undefined
  private readonly locating = new OneAtATime()
  /** Minutes by which phone and server differ, as long as nobody knows which of them is right. */
  private dispute = 0

  constructor(
    private readonly life: PageLife,
    private readonly props: WatermarkCameraProps,
    private readonly measure: Measure,
  ) {
    this.camera = new CameraModel(life, 'watermark')
    makeModel<this, 'props' | 'measure' | 'here'>(this, {
      settings: observableRef,
      here: observableRef,
      props: false,
      measure: false,
    })
    life.every(1000, this.tick)
    this.tick()
    void this.showUnsaved()
  }

  /** The system has ended the app before the last photo was saved. */
  private async showUnsaved() {
    const left = await unsavedShot.find().catch(() => undefined)
    if (!left || !this.life.open) return
    showToast('上次拍的照片还没有保存')
    await push(watermarkPreviewPage, left)
  }

  private tick() {
    this.now = new Date(trueNow())
    this.dispute = Math.floor(disputedTime() / minuteMs)
    if (this.props.place) return
    this.here = currentLocation.exactWithin(holds)
    if (!currentLocation.exactWithin(silence)) void this.locating.run(locate)
  }

  /** For a photo that is there already. */
  private async placeSoon(): Promise<Place> {
    const patiently = (isKnown: () => boolean, timeout: number) =>
      when(isKnown, { timeout }).catch(() => undefined)
    await patiently(() => this.here !== undefined, 10 * 1000)
    await patiently(() => !this.here || this.here.address !== undefined, patience)
    return { ...this.place, isLocating: false }
  }

  private get place(): Place {
    const { here, props, locating } = this
    if (props.place) return props.place
    if (!here) return { isLocating: locating.busy }
    return { position: here.gcj02, accuracy: here.accuracy, address: wholeAddress(here) }
  }

  /** As it would look on a photo taken now. */
  get stamp() {
    const { live } = this.camera
    const shot = { ...this.place, time: this.now }
    return live && layOutStamp(live.photoSize(), shot, this.settings, this.measure)
  }

  /** What the user should know before he relies on the stamp. */
  get notice(): string | undefined {
    const { dispute } = this
    return dispute > 0 ? `手机时间与服务器相差${dispute}分钟，请核对` : undefined
  }

  change(changes: Partial<WatermarkSettings>) {
    this.settings = { ...this.settings, ...changes }
  }

  async edit() {
    const edited = await push(watermarkEditorPage, { settings: this.settings })
    if (edited) this.change(edited)
  }

  /** Closes the camera once the photo is saved; whoever wants another one stays. */
  async preview(photo: File) {
    this.tick()
    const shot = { ...this.place, time: this.now }
    const placed = shot.isLocating ? this.placeSoon() : undefined
    const taken = { photo, shot, placed, settings: this.settings }
    void unsavedShot.keep(taken)
    if (await push(watermarkPreviewPage, taken)) this.life.close()
  }
}
