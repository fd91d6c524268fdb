import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import { Loads } from '../../common/loading/Loads'
import { PagedList } from '../../common/loading/PagedList'
import type { PageLife } from '../../common/PageLife'
import { placeKind } from '../../shared/placeKind'
import {
  fetchReviewSummary,
  fetchReviews,
  findLastReviewSummary,
  findLastReviews,
  type ReviewSubject,
} from './api'
import type { PlaceReview, ReviewSummary } from './placeReview'
import { reviewChanges } from './reviewChanges'
import { type ReviewedPlace, reviewSubject } from './reviewedPlace'
import { markUseful, usefulReviews } from './usefulReviews'

/** The reviews of a place: all, or those with one tag. */
export class ReviewsModel {
  readonly summary: LoadState<ReviewSummary, ReviewSubject>
  readonly list: PagedList<PlaceReview>
  readonly loads = new Loads(() => [this.summary, this.list])
  /** Empty for all. */
  tag = ''
  private readonly subject: ReviewSubject
  /** The tag of the reviews that are shown; `tag` may be one whose reviews are still loading. */
  private shownTag = ''

  constructor(
    life: PageLife,
    readonly place: ReviewedPlace,
    /** All, or those that the place's own page has room for. */
    use: 'some' | 'all',
  ) {
    this.subject = reviewSubject(place, use)
    this.summary = new LoadState(life, (signal, subject) => fetchReviewSummary(subject, signal), {
      subject: this.subject,
      known: findLastReviewSummary,
    })
    this.list = new PagedList(
      life,
      (page, signal) => this.load(page, signal),
      page => findLastReviews(this.subject, this.tag, page),
    )
    makeModel<this, 'subject'>(this, { place: false, subject: false })
    reviewChanges.follow(life, this.loads.renew)
  }

  /** A tap on the chosen tag shows all reviews again. */
  chooseTag(tag: string) {
    this.tag = tag === this.tag ? '' : tag
    // The old reviews stay until the new ones are there.
    void (this.list.status === 'loaded' ? this.list.refresh() : this.list.reload())
  }

  markUseful(review: PlaceReview) {
    return markUseful(review, { stays: this.place.placeType === placeKind.fishingGround })
  }

  private async load(page: number, signal: AbortSignal) {
    const { tag } = this
    const learn = usefulReviews.asking()
    try {
      const answer = await fetchReviews(this.subject, tag, page, signal)
      learn(answer.items)
      this.showsTag(tag)
      return answer
    } catch (error) {
      if (!signal.aborted) this.showsTag(this.shownTag)
      throw error
    }
  }

  private showsTag(tag: string) {
    this.tag = tag
    this.shownTag = tag
  }
}
