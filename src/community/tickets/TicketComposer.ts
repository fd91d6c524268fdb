import { makeModel } from '../../base/model'
import { anyText, record } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showLoadingOverlay, showToast, whileBusy } from '../../common/popups/toast'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import { systemAlbum } from '../../media/choosePhotos'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { requireSignIn } from '../../navigation/requireSignIn'
import { ApiException } from '../../net/errors'
import { logWarning } from '../../platform/log'
import { ticketLimits } from '../../shared/formLimits'
import { RecordList } from '../../store/RecordList'
import { saveTicket } from '../api'

/** Words that have not been sent. */
interface TicketDraft {
  /** The ticket that they reply to, or 0 for a new one. */
  id: string
  content: string
}

const drafts = new RecordList<TicketDraft>('ticket_drafts', {
  read: record({ ...draftFields, content: anyText }),
})

const { photos: most } = ticketLimits
const form = { kind: 'ticket', most, sources: { 从相册选择: systemAlbum } } as const

/** Says it in words for the user, unless the failure is the phone's own and has such words already. */
function notUploaded(error: unknown): never {
  if (!(error instanceof ApiException)) throw error
  logWarning('工单图片上传失败', error)
  throw new Error('图片上传失败，请重试')
}

/** What the user writes to the support, kept until the server has it. */
export class TicketComposer {
  readonly sending = new OneAtATime()

  private constructor(
    private readonly life: PageLife,
    private readonly pid: string,
    private readonly draft: FormDraft<TicketDraft>,
  ) {
    makeModel<this, 'pid'>(this, { pid: false })
  }

  static async open(life: PageLife, pid: string): Promise<TicketComposer> {
    return new TicketComposer(life, pid, await FormDraft.open(drafts, { id: pid, content: '' }, form))
  }

  get content(): string {
    return this.draft.words.content
  }

  get photos(): AttachedPhotos {
    return this.draft.photos
  }

  /** Also off while a photo is being prepared. */
  get isBusy(): boolean {
    return this.sending.busy || this.photos.adding.busy
  }

  get isEmpty(): boolean {
    return this.content.trim() === '' && this.photos.photos.length === 0
  }

  write(content: string) {
    this.draft.change({ content })
  }

  /** Gives whether the server has it now; if not, the user knows why, and nothing is lost. */
  async send(describePhone?: () => Promise<string>): Promise<boolean> {
    const sent = await this.sending.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return false
      try {
        const pictures = await this.upload()
        if (!pictures) return false
        await this.save(pictures, await describePhone?.())
      } catch (error) {
        showToast(errorText(error, '提交失败，请稍后重试'))
        return false
      }
      this.draft.clear()
      return true
    })
    return sent ?? false
  }

  /** Nothing when the user breaks it off. */
  private async upload(): Promise<string[] | undefined> {
    const { photos } = this
    if (photos.photos.length === 0) return []
    const progress = () => `图片上传中 ${photos.uploadedCount}/${photos.photos.length}`
    return whileBusy(progress, signal => photos.upload(signal).catch(notUploaded))
  }

  private async save(pictures: string[], systemInfo?: string) {
    const { pid, content, draft } = this
    const hide = showLoadingOverlay('提交中...')
    try {
      await saveTicket({ pid, content: content.trim(), pictures, systemInfo, draftId: draft.draftId })
    } finally {
      hide()
    }
  }
}
