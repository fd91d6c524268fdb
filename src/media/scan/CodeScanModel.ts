/*
 * Looks for a code in two ways that share one reader and one page life: a loop, begun by the
 * constructor, that reads frames of the live camera, and pictures that the user hands over. Both
 * give their texts to `closeWith`, which closes the page with the first that isn't blank. The loop
 * goes on while the life is open, and the reader is closed when the life ends.
 */
import { when } from 'mobx'
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showLoadingOverlay, showToast } from '../../common/popups/toast'
import type { CodeReader } from '../../platform/codes/CodeReader'
import { pickImage } from '../../platform/imagePicker'
import { logError } from '../../platform/log'
import { CameraModel } from '../camera/CameraModel'

/** Milliseconds between two looks at the live picture. */
const pause = 120
/**
 * Longer than the usual pause, so that a reader that keeps failing doesn't fill the log several
 * times a second.
 */
const pauseAfterFailure = 2000

/** Closes its page with the first code that has a text, seen by the camera or on a picture. */
export class CodeScanModel {
  readonly camera: CameraModel
  readonly recognising = new OneAtATime()

  constructor(
    private readonly life: PageLife,
    private readonly reader: Pick<CodeReader, 'readFrame' | 'readPhoto' | 'close'>,
  ) {
    this.camera = new CameraModel(life, 'scan')
    this.camera.setFlashMode('off')
    makeModel<this, 'reader'>(this, { reader: false })
    life.onEnd(() => reader.close())
    void this.watch()
  }

  private async watch() {
    const { signal } = this.life
    while (this.life.open) {
      try {
        // Sleeps until the camera is live. The signal makes the wait fail when the page ends, and
        // the `catch` then leaves the loop.
        await when(() => this.camera.live !== undefined, { signal })
        // The camera may have gone again since the wait was over; this turn then only rests.
        const frame = this.camera.live?.frame()
        if (frame) this.closeWith(await this.reader.readFrame(frame))
        await this.rest(pause)
      } catch (error) {
        if (signal.aborted) return
        // When the camera was just turned off, the failure means nothing.
        if (this.camera.live) logError('识别失败', error)
        await this.rest(pauseAfterFailure)
      }
    }
  }

  private rest(time: number) {
    return new Promise<void>(resolve => this.life.after(time, resolve))
  }

  private closeWith(texts: string[]): boolean {
    // [' ', ' 海图 '] gives '海图'; an empty list or blanks alone give undefined, and the page stays
    // open.
    const text = texts.map(each => each.trim()).find(each => each !== '')
    if (text) this.life.close(text)
    return text !== undefined
  }

  toggleTorch() {
    this.camera.setFlashMode(this.camera.flashMode === 'on' ? 'off' : 'on')
  }

  async recogniseFromAlbum() {
    const picture = await pickImage('library')
    if (picture) await this.recognise(picture)
  }

  recognise(picture: File) {
    return this.recognising.run(async () => {
      // The page may have been closed while the user was still choosing in the album.
      if (!this.life.open) return
      const finish = showLoadingOverlay('识别中...')
      try {
        const texts = await this.reader.readPhoto(picture)
        // Reading takes time: a page closed meanwhile gets no message, and neither does one that
        // has just closed with a text.
        if (!this.life.open || this.closeWith(texts)) return
        // Blank texts mean that a code was found but says nothing; an empty list means that there
        // was no code.
        showToast(texts.length > 0 ? '未识别到有效内容' : '未识别到二维码或条形码')
      } catch (error) {
        if (this.life.open) showToast(`相册识别失败: ${errorText(error, '图片无法读取')}`)
      } finally {
        // Runs after the early return as well, so the overlay goes away however the reading ends.
        finish()
      }
    })
  }
}
