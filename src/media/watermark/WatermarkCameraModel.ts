import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { currentLocation } from '../../location/currentLocation'
import { isRough, type PlaceNames } from '../../location/locationFix'
import { locateWithPlaceNames } from '../../location/startPosition'
import { push } from '../../navigation/stack'
import { trueNow } from '../../net/serverClock'
import { CameraModel } from '../camera/CameraModel'
import { watermarkEditorPage, watermarkPreviewPage } from '../pages'
import { layOutStamp, type Measure } from './stampLayout'
import { unsavedShot } from './unsavedShot'
import { firstSettings, type Shot, type WatermarkSettings } from './watermarkSettings'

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

export class WatermarkCameraModel {
  readonly camera: CameraModel
  settings: WatermarkSettings = firstSettings
  private now = new Date(trueNow())

  constructor(
    private readonly life: PageLife,
    private readonly props: WatermarkCameraProps,
    private readonly measure: Measure,
  ) {
    this.camera = new CameraModel(life, 'watermark')
    makeModel<this, 'props' | 'measure'>(this, {
      settings: observableRef,
      props: false,
      measure: false,
    })
    life.every(1000, this.tick)
    // The last known position may be that of yesterday.
    if (!props.place) void locateWithPlaceNames({ shortTimeout: false })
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
  }

  /** The stamp shall prove where a photo was taken. A rough position from the network does not. */
  private get place(): Pick<Shot, 'position' | 'address'> {
    if (this.props.place) return this.props.place
    const { fix } = currentLocation
    return fix && !isRough(fix) ? { position: fix.gcj02, address: wholeAddress(fix) } : {}
  }

  /** As it would look on a photo taken now. */
  get stamp() {
    const { live } = this.camera
    const shot = { ...this.place, time: this.now }
    return live && layOutStamp(live.photoSize(), shot, this.settings, this.measure)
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
    const taken = { photo, shot: { ...this.place, time: new Date(trueNow()) }, settings: this.settings }
    void unsavedShot.keep(taken)
    if (await push(watermarkPreviewPage, taken)) this.life.close()
  }
}
