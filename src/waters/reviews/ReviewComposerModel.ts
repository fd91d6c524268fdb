/*
 * Keeps an unsent review in a stored draft and sends it. The getters read the draft's words and
 * photos, and rate and write change them there, so the model holds no second copy. Opening is
 * asynchronous and has to finish before a model exists. Submitting checks the words, then asks for
 * sign-in, then sends.
 */
import { makeModel } from '../../base/model'
import { anyText, record, wholeNumber } from '../../base/readers'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import { systemAlbum, systemCamera } from '../../media/choosePhotos'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { requireSignIn } from '../../navigation/requireSignIn'
import { reviewLimits } from '../../shared/formLimits'
import { RecordList } from '../../store/RecordList'
import { placeKey } from '../place'
import { saveReview } from './api'
import { reviewChanges } from './reviewChanges'
import { type ReviewedPlace, reviewSubject } from './reviewedPlace'

const { shortest, longest, photos: most } = reviewLimits

/** The words by which a number of stars goes. */
const ratingWords = ['', '很差', '较差', '一般', '满意', '非常满意']

/** A review that has not been sent. */
interface ReviewDraft {
  /** The place's kind and id. */
  id: string
  rating: number
  content: string
}

const drafts = new RecordList<ReviewDraft>('review_drafts', {
  read: record({ ...draftFields, rating: wholeNumber, content: anyText }),
})

const form = { kind: 'review', most, sources: { 拍照: systemCamera, 从相册选择: systemAlbum } } as const

/** A review, kept until it is sent. */
export class ReviewComposerModel {
  /**
   * Private, because the draft must have been opened first; open is the way to get a model.
   */
  private constructor(
    private readonly life: PageLife,
    private readonly place: ReviewedPlace,
    readonly draft: FormDraft<ReviewDraft>,
  ) {
    draft.closeOnceSent(life, 700)
    // The field has to be named as a type argument, since a private one is not among the keys of
    // the type.
    makeModel<this, 'place'>(this, { place: false })
  }

  static async open(life: PageLife, place: ReviewedPlace): Promise<ReviewComposerModel> {
    // The key of the place identifies the draft, so each place has its own. The 0 means that no
    // stars are chosen, which validateReview refuses.
    const empty = { id: placeKey(place), rating: 0, content: '' }
    return new ReviewComposerModel(life, place, await FormDraft.open(drafts, empty, form))
  }

  /** Whole stars; 0 while none are chosen. */
  get rating(): number {
    return this.draft.words.rating
  }

  get content(): string {
    return this.draft.words.content
  }

  get photos(): AttachedPhotos {
    return this.draft.photos
  }

  get ratingWord(): string {
    // The number of stars is the index: 4 gives '满意'. The empty first word stands for 0, and a
    // number outside the list gives an empty word too.
    return ratingWords[this.rating] ?? ''
  }

  rate(rating: number) {
    this.draft.change({ rating })
  }

  /**
   * The form passes this method on as a bare callback, so it must stay bound to the model.
   */
  write(content: string) {
    this.draft.change({ content })
  }

  async submitReview() {
    const fault = this.validateReview()
    if (fault) return showToast(fault)
    // Comes after the check, so nobody is asked to sign in for a review that is incomplete.
    // Whoever declines keeps the draft, as nothing has been sent.
    if (!(await requireSignIn({ life: this.life }))) return
    const { place, rating, life, draft } = this
    // Trimmed just as in validateReview, so that the text sent is measured the same way as the
    // text checked.
    const content = this.content.trim()
    const isSent = await draft.send(life, {
      name: '评价',
      done: '评价成功',
      failed: '提交失败，请重试',
      form: { ...reviewSubject(place, 'write'), rating, content },
      post: saveReview,
    })
    // Reported only after a successful send; a failed one leaves the count of changes alone.
    if (isSent) reviewChanges.add()
  }

  /** What is missing, in words for the user. */
  private validateReview(): string | undefined {
    // Spaces around the text don't count: " 好 " has length 1. Both limits are themselves allowed,
    // and the missing stars are reported before any fault of the text.
    const { length } = this.content.trim()
    if (this.rating === 0) return '请选择综合评分'
    if (length < shortest) return `评价内容至少${shortest}个字`
    return length > longest ? `评价内容最多${longest}个字` : undefined
  }
}
