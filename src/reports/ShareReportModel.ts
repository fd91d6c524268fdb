/*
 * Draws the report's picture through a `LoadState` bound to the page's life. Saving and sharing
 * both take that picture and go through one `OneAtATime`.
 */
import { LoadState } from '../common/loading/LoadState'
import { OneAtATime } from '../common/loading/oneAtATime'
import { saveImageBytesToAlbum, shareImageToWeChat } from '../media/sharePicture'
import type { PageLife } from '../navigation/PageLife'
import { logError } from '../platform/log'

/** The report's picture and what can be done with it; each success closes the dialog. */
export class ShareReportModel {
  readonly picture: LoadState<Blob>
  private readonly action = new OneAtATime()

  constructor(
    life: PageLife,
    draw: () => Promise<Blob>,
    private readonly close: () => void,
  ) {
    this.picture = new LoadState(life, () =>
      draw().catch(error => {
        logError('[生成图片] 失败', error)
        // The cause stays in the log; this error carries only the text meant for the user.
        throw new Error('生成图片失败，请稍后重试')
      }),
    )
  }

  save = () => this.closeAfter(picture => saveImageBytesToAlbum(picture, `analysis_report_${Date.now()}`))
  shareToWeChat = () => this.closeAfter(shareImageToWeChat)

  private closeAfter(send: (picture: Blob) => Promise<boolean>) {
    return this.action.run(async () => {
      // Without a picture nothing is sent, and when `send` gives false the dialog stays open.
      if (this.picture.value && (await send(this.picture.value))) this.close()
    })
  }
}
