import { reaction } from 'mobx'
import { requireSignIn } from '../../account/requireSignIn'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { makeModel } from '../../common/model'
import { showLoadingOverlay, showToast, whileBusy } from '../../common/popups/toast'
import { anyText, record, text } from '../../common/values'
import { AttachedPhotos } from '../../media/AttachedPhotos'
import { referenceTo } from '../../media/picture'
import { photosFor, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { ApiException } from '../../net/errors'
import { logWarning } from '../../platform/log'
import { RecordList } from '../../store/RecordList'
import { recordOwner } from '../../store/recordOwner'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { saveTicket } from '../api'

/** Words that have not been sent. Their photos wait beside them, under the same id. */
interface TicketDraft {
  /** The ticket that they reply to, or 0 for a new one. */
  id: string
  content: string
}

const drafts = new RecordList<TicketDraft>('ticket_drafts', { read: record({ id: text, content: anyText }) })

export const longestTicket = 500

/** What the image host says is nothing for a user; what the phone says of its own photos is. */
function notUploaded(error: unknown): never {
  if (!(error instanceof ApiException)) throw error
  logWarning('工单图片上传失败', error)
  throw new Error('图片上传失败，请重试')
}

/** Photos of this kind have no taker: they go with their ticket. */
const kind = 'ticket'

/** What the user writes to the support. It stays on the phone until the server has it, whatever happens to the app. */
export class TicketComposer {
  content: string
  readonly photos: AttachedPhotos
  readonly sending = new OneAtATime()
  private readonly owner = recordOwner()

  private constructor(private readonly pid: string) {
    this.content = drafts.get(pid)?.content ?? ''
    this.photos = new AttachedPhotos(
      'ticket',
      photosFor(kind, pid).map(({ id }) => referenceTo(id)),
    )
    makeModel<this, 'pid' | 'owner'>(this, { photos: false, sending: false, pid: false, owner: false })
    // Only its own photos hold this, so that it ends with them.
    reaction(
      () => [...this.photos.photos],
      () => this.keep(write => this.photos.keep(write, { kind, recordId: pid })),
    )
  }

  /** Begins with what an earlier try has left; a phone that cannot read that begins anew. */
  static async open(pid: string): Promise<TicketComposer> {
    await Promise.all([drafts.load(), waitingPhotos.load()]).catch(() => undefined)
    return new TicketComposer(pid)
  }

  /** Also off while a photo is being prepared. */
  get isBusy(): boolean {
    return this.sending.busy || this.photos.adding.busy
  }

  get isEmpty(): boolean {
    return this.content.trim() === '' && this.photos.photos.length === 0
  }

  write(content: string) {
    this.content = content
    const { pid: id } = this
    this.keep(write => (content ? write.put(drafts, { id, content }) : write.remove(drafts, id)))
  }

  /** Gives whether the server has it now; if not, the user knows why, and nothing is lost. */
  async send(describePhone?: () => Promise<string>): Promise<boolean> {
    const sent = await this.sending.run(async () => {
      if (!(await requireSignIn())) return false
      try {
        const pictures = await this.upload()
        if (!pictures) return false
        await this.save(pictures, await describePhone?.())
      } catch (error) {
        showToast(errorText(error, '提交失败，请稍后重试'))
        return false
      }
      this.write('')
      this.photos.clear()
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
    const hide = showLoadingOverlay('提交中...')
    try {
      await saveTicket({ pid: this.pid, content: this.content.trim(), pictures, systemInfo })
    } finally {
      hide()
    }
  }

  private keep(collect: (write: RecordWrite) => void) {
    // After another sign-in the phone's records are somebody else's.
    if (recordOwner() !== this.owner) return
    writeRecords(collect).catch(error => logWarning('未能保存工单草稿', error))
  }
}
