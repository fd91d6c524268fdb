/*
 * Holds a taken photo until it is saved with its stamp, taken again or given up. The stamp is
 * derived from the photo's size, the shot and the settings, so it follows the image's loading, a
 * place that arrives late and each drag. Saving waits for that place, composes the picture and
 * puts it in the album. A kept copy of the photo is forgotten only on saving or giving up, so it
 * outlasts a failed save.
 */
import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { unsavedText } from '../../common/popups/attempt'
import { askQuestion } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import type { Size } from '../../platform/camera'
import { logError } from '../../platform/log'
import { stampMark } from '../../shared/stampMark'
import { imageFileName } from '../imageFileName'
import { savePicture } from '../photoLibrary'
import { composeWatermark, measureStampText } from './composeWatermark'
import { layOutStamp } from './stampLayout'
import { type StampedPhoto, unsavedShot } from './unsavedShot'
import type { Shot, WatermarkSettings } from './watermarkSettings'

/** A photo that was just taken, before it is saved with its stamp. */
export class WatermarkPreviewModel {
  readonly address: string
  /**
   * Unknown until the image has loaded; until then there is no stamp.
   */
  size?: Size
  readonly saving = new OneAtATime()
  private settings: WatermarkSettings
  private shot: Shot

  constructor(
    private readonly life: PageLife,
    private readonly props: StampedPhoto,
  ) {
    this.settings = props.settings
    this.shot = props.shot
    this.address = URL.createObjectURL(props.photo)
    // The address holds the photo in memory until it is revoked, so it lives just as long as the
    // page.
    life.onEnd(() => URL.revokeObjectURL(this.address))
    makeModel<this, 'props' | 'settings' | 'shot'>(this, {
      size: observableRef,
      settings: observableRef,
      shot: observableRef,
      address: false,
      props: false,
    })
    // Present only when the place was still being sought at the shot.
    void props.placed?.then(this.learnPlace)
    life.leaveBy(this.leave)
  }

  private learnPlace(place: Omit<Shot, 'time'>) {
    // The place may come seconds later, but the time stays that of the shot.
    this.shot = { ...place, time: this.shot.time }
    // Once the page is closed, keeping the shot again would bring back a copy that was already
    // forgotten.
    if (this.life.open) void unsavedShot.keep({ ...this.props, shot: this.shot })
  }

  /** The photo is shown, upright. */
  setSize(size: Size) {
    this.size = size
  }

  /** Some phones' cameras write what no browser reads. */
  refuse() {
    showToast('照片无法读取，请重拍')
    this.retake()
  }

  retake() {
    void unsavedShot.forget()
    // Closes without a result, so the camera page stays open for another photo.
    this.life.close()
  }

  /** The photo lies in no album yet. */
  private async leave() {
    const question = {
      title: '放弃照片',
      content: '照片还没有保存到相册，退出后无法找回。',
      destructive: true,
    }
    if (await askQuestion({ ...question, confirm: '放弃', cancel: '保留' })) this.retake()
  }

  get stamp() {
    return this.size && layOutStamp(this.size, this.shot, this.settings, measureStampText)
  }

  move(place: Partial<WatermarkSettings>) {
    this.settings = { ...this.settings, ...place }
  }

  async save() {
    const yes = await askQuestion({ title: '保存照片', content: '是否保存到系统相册？', confirm: '保存' })
    // The page may have closed while the question was open.
    if (!yes || !this.life.open) return
    await this.saving.run(async () => {
      try {
        // `learnPlace` was attached to this promise first, in the constructor, so the shot has its
        // place before the stamp is composed.
        await this.props.placed
        const picture = await this.compose()
        const name = await imageFileName(stampMark + Date.now(), picture)
        const answer = await savePicture(new File([picture], name, { type: picture.type }))
        // Where only the user knows whether he has it, the photo stays until he leaves it.
        if (answer === 'unknown') return
        void unsavedShot.forget()
        if (answer === 'kept') showToast('已保存到相册')
        // The result true makes the camera page close too.
        this.life.close(true)
      } catch (error) {
        // The page stays open and the kept copy remains, so the user can try again.
        logError('水印照片保存失败', error)
        showToast(unsavedText(error, '保存失败，请重试'))
      }
    })
  }

  /** Without anything to stamp, the photo stays as the camera made it. */
  private async compose(): Promise<Blob> {
    // Read at the time of saving, the stamp includes the last drag and the place that came late.
    return this.stamp ? composeWatermark(this.props.photo, this.stamp) : this.props.photo
  }
}
