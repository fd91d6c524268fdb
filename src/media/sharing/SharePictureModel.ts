import { LoadState } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { logError } from '../../platform/log'
import { saveImageBytesToAlbum, shareImageToWeChat } from '../sharePicture'

export interface DrawnPicture {
  /** Makes the picture; asked again after a failure. */
  draw: () => Promise<Blob>
  /** Said when that fails. */
  failed: string
  /** How its file's name begins; the time follows. */
  fileName: string
  /** Called when the picture was saved or has gone to a chat, too. */
  close: (result?: 'saved' | 'sent') => void
}

/** A picture made for others, and what can be done with it; each success closes the dialog. */
export class SharePictureModel {
  readonly picture: LoadState<Blob>
  private readonly action = new OneAtATime()

  constructor(
    life: PageLife,
    private readonly drawn: DrawnPicture,
  ) {
    this.picture = new LoadState(life, () =>
      drawn.draw().catch(error => {
        logError('[生成图片] 失败', error)
        throw new Error(drawn.failed)
      }),
    )
  }

  save = () =>
    this.closeAfter('saved', picture =>
      saveImageBytesToAlbum(picture, `${this.drawn.fileName}_${Date.now()}`),
    )
  shareToWeChat = () => this.closeAfter('sent', shareImageToWeChat)

  private closeAfter(result: 'saved' | 'sent', send: (picture: Blob) => Promise<boolean>) {
    return this.action.run(async () => {
      if (this.picture.value && (await send(this.picture.value))) this.drawn.close(result)
    })
  }
}
