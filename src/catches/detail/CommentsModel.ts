import { makeModel } from '../../base/model'
import { anyText, record } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { PagedList } from '../../common/loading/PagedList'
import type { PageLife } from '../../common/PageLife'
import { showToast, whileBusy } from '../../common/popups/toast'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { requireSignIn } from '../../navigation/requireSignIn'
import { RecordList } from '../../store/RecordList'
import { type CommentOrder, fetchComments, praiseComment, sendComment } from '../api'
import { commentPraises } from '../praises'
import type { AnsweredWords, CatchComment, CommentReply } from './catchComment'

interface CommentDraft {
  /** Of the catch, and of what is answered. */
  id: string
  content: string
}

const drafts = new RecordList<CommentDraft>('comment_drafts', {
  read: record({ ...draftFields, content: anyText }),
})

/** What people say about a catch, and what the user is about to say. */
export class CommentsModel {
  readonly list: PagedList<CatchComment>
  order: CommentOrder = 1
  /** How many there are; missing until the server tells. */
  total?: number
  composing = false
  answered?: AnsweredWords
  private draft?: FormDraft<CommentDraft>
  private readonly sending = new OneAtATime()
  /** The order of the comments that show, until those in another order have come. */
  private shownOrder: CommentOrder = 1

  constructor(
    private readonly life: PageLife,
    private readonly catchId: string,
    /** Whose catch it is, once that is known. */
    private readonly authorId: () => string | undefined,
    /** Runs after a comment of the user's was taken. */
    private readonly onSent: () => void,
  ) {
    this.list = new PagedList(life, (page, signal) => this.load(page, signal))
    makeModel<this, 'catchId' | 'authorId' | 'onSent'>(this, {
      catchId: false,
      authorId: false,
      onSent: false,
    })
  }

  /** What stands beside the name of whoever has written this. */
  signOf({ isStaff, usersId }: CommentReply): string | undefined {
    if (isStaff) return '客服'
    return usersId !== undefined && usersId === this.authorId() ? '作者' : undefined
  }

  get isSending(): boolean {
    return this.sending.busy
  }

  sortBy(order: CommentOrder) {
    if (order === this.order) return
    this.order = order
    void this.list.refresh()
  }

  /** Words that have not been sent are there again. */
  async compose(answered?: AnsweredWords) {
    if (!(await requireSignIn({ life: this.life }))) return
    const { comment, by } = answered ?? {}
    const id = [this.catchId, comment?.id, by?.usersId ?? by?.nickname].join('.')
    this.open(await FormDraft.open(drafts, { id, content: '' }), answered)
  }

  get content(): string {
    return this.draft?.words.content ?? ''
  }

  write(content: string) {
    this.draft?.change({ content })
  }

  closeComposer() {
    this.composing = false
  }

  async send() {
    const { draft, answered, catchId, composing } = this
    // A second tap comes while the composer slides away.
    if (!composing) return
    const content = this.content.trim()
    if (!draft || content === '') return showToast('请填写内容')
    await this.sending.run(async () => {
      if (!(await requireSignIn({ life: this.life }))) return
      try {
        const sent = await whileBusy('发送中', async signal => {
          await sendComment({ catchId, content, answered, draftId: draft.draftId }, signal)
          return true
        })
        // A comment may have arrived though the user broke off. The list then shows it, so that nobody sends it again.
        this.showOwn(answered === undefined)
        if (sent) draft.clear()
        if (!sent || !this.life.open) return
        showToast('评论成功 经验+2')
        this.closeComposer()
        this.onSent()
      } catch (error) {
        showToast(errorText(error, '评论失败'))
      }
    })
  }

  /** Whoever reads far down stays there, but for what he says of the catch itself: that stands first. */
  private showOwn(isOnCatch: boolean) {
    if (isOnCatch) this.order = 1
    void (isOnCatch ? this.list.refresh() : this.list.renew())
  }

  praise(comment: CatchComment) {
    return commentPraises.praise(comment, () => praiseComment(this.catchId, comment.id))
  }

  private open(draft: FormDraft<CommentDraft>, answered?: AnsweredWords) {
    this.draft = draft
    this.answered = answered
    this.composing = true
  }

  private async load(page: number, signal: AbortSignal) {
    const { order } = this
    const learn = commentPraises.asking()
    try {
      const answer = await fetchComments(this.catchId, order, page, signal)
      learn(answer.items)
      this.told(order, answer.total)
      return answer
    } catch (error) {
      if (!signal.aborted) this.keepOrder()
      throw error
    }
  }

  private told(order: CommentOrder, total?: number) {
    this.shownOrder = order
    this.total = total
  }

  /** After a failure the comments keep their order, and the menu must say so. */
  private keepOrder() {
    this.order = this.shownOrder
  }
}
