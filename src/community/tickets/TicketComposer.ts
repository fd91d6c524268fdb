/*
 * Keeps the text and photos of one unsent ticket or reply in a draft filed under a ticket id,
 * where '0' means a new ticket. A composer is made through open, which waits for the draft first,
 * so the getters can read it at once. Edits go through write into the draft. Then send posts the
 * words with saveTicket and clears the draft after a success.
 */
import { makeModel } from '../../base/model'
import { anyText, record } from '../../base/readers'
import type { PageLife } from '../../common/PageLife'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import { systemAlbum } from '../../media/choosePhotos'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { requireSignIn } from '../../navigation/requireSignIn'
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

/** What the user writes to the support, kept until the server has it. */
export class TicketComposer {
  private constructor(
    private readonly life: PageLife,
    private readonly pid: string,
    readonly draft: FormDraft<TicketDraft>,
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

  /**
   * Spaces alone count as empty, but a photo is enough: '  ' with one photo gives false.
   */
  get isEmpty(): boolean {
    return this.content.trim() === '' && this.photos.photos.length === 0
  }

  write(content: string) {
    this.draft.change({ content })
  }

  /** Gives whether the server has it; the form is empty then. */
  async send(done: string, describePhone?: () => Promise<string>): Promise<boolean> {
    const { life, pid, draft } = this
    // Without a sign-in this ends before anything is posted or cleared, so the words stay in the
    // draft.
    if (!(await requireSignIn({ life }))) return false
    const content = this.content.trim()
    // A caller that passes no describePhone leaves systemInfo undefined.
    const systemInfo = await describePhone?.()
    const isSent = await draft.send(life, {
      name: pid === '0' ? '工单' : '回复',
      done,
      form: { pid, content, systemInfo },
      post: saveTicket,
    })
    // A failed send skips this, which leaves the words in place for another try.
    if (isSent) draft.clear()
    return isSent
  }
}
