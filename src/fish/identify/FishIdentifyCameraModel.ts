/*
 * Turns a photo, taken or chosen from the album, into candidates for the species and opens the
 * result page with them. Both ways meet in identify, which runs one request at a time and exposes
 * that as a busy state for the page. Failures are told to the user here, so callers only see that
 * no candidates came back.
 */
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showInfo } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { CameraModel } from '../../media/camera/CameraModel'
import { choosePhotosFromAlbums } from '../../media/choosePhotos'
import { push } from '../../navigation/stack'
import { warningIn } from '../../net/errors'
import { smallerImage } from '../../platform/pictures/smallerImage'
import { identifyFishPhoto } from '../api'
import { fishIdentifyResultPage } from '../pages'

/** Pixels of the longer side. More of them don't help to name the fish, and take longer to send. */
const sentSide = 1280

export class FishIdentifyCameraModel {
  readonly camera: CameraModel
  readonly identifying = new OneAtATime()

  constructor(private readonly life: PageLife) {
    this.camera = new CameraModel(life, 'fish')
    makeModel(this)
  }

  async chooseFromAlbum() {
    // Leaving the album without a choice gives an empty list, hence no photo and no message.
    const [photo] = (await choosePhotosFromAlbums(1)) ?? []
    if (photo) await this.identify(photo.file)
  }

  /** One photo at a time; the end of the page stops it. */
  async identify(photo: Blob) {
    const candidates = await this.identifying.run(() => this.ask(photo))
    // Undefined means that there is nothing to show. The page may also have been closed during the
    // wait, and then the result must not open on top of whatever came after it.
    if (candidates && this.life.open) await push(fishIdentifyResultPage, { photo, candidates })
  }

  private async ask(photo: Blob) {
    const { signal } = this.life
    try {
      // The photo is shrunk before it is sent, and both steps get the page's signal, so closing
      // the page can stop either.
      return await identifyFishPhoto(await smallerImage(photo, sentSide, signal), signal)
    } catch (error) {
      // An error after the page has closed is most likely just its own abort, and nobody is there
      // to read about it.
      if (!this.life.open) return undefined
      const warning = warningIn(error)
      // A warning found in the error goes into a dialog, as it should be read; other failures pass
      // as a toast. The dialog is not awaited, so the busy state ends without waiting for it to be
      // dismissed.
      if (warning) void showInfo('请注意', warning)
      else showToast(errorText(error, '识别失败，请换张照片再试'))
      return undefined
    }
  }
}
