import { when } from 'mobx'
import { closedWaters } from '../banZones/closedWaters'
import type { Gcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { type About, type Known, LoadState } from '../common/loading/LoadState'
import { Loads } from '../common/loading/Loads'
import { asOfToday, endWithDay, type WithoutToday } from '../common/loading/ofToday'
import type { PageLife } from '../common/PageLife'
import { showToast } from '../common/popups/toast'
import { latestDangers } from '../location/latestDangers'
import { navigateWithMapApp } from '../location/navigateWithMapApp'
import { push } from '../navigation/stack'
import type { Stretch } from '../shared/sky/judgement'
import { whenUserChanges } from '../store/session'
import { tagsToday } from './closedTag'
import type { CommonDetail } from './commonDetail'
import { learnFollowed } from './followedPlaces'
import { PlaceFollow } from './PlaceFollow'
import { placeFeedbackPage, userReviewsPage } from './pages'
import { callPhoneNumbers } from './phone'
import { distanceFromUser, type MapPlace, type PlaceIdentity } from './place'
import { ReviewsModel } from './reviews/ReviewsModel'
import type { ReviewedPlace } from './reviews/reviewedPlace'
import { writeReview } from './reviews/writeReview'
import { whenFiguresChange } from './whenFiguresChange'

interface Details<Detail, Subject> extends About<Detail, Subject> {
  load(signal: AbortSignal, subject: Subject): Promise<Detail>
  /** Whether the page lists reviews. */
  withReviews?: boolean
  /** Navigates only to the position in the details, since the one it was opened with may be that of a place nearby. */
  exactly?: boolean
  /** Leaves out what was said of the day; missing when everything holds on other days, too. */
  withoutToday?: WithoutToday<Detail>
}

/** What the page of any place holds: its details, and what the user does with the place. */
export class PlaceModel<Detail extends CommonDetail = CommonDetail, Subject = unknown> {
  readonly follow: PlaceFollow
  readonly detail: LoadState<Detail, Subject>
  /** Missing until the details are there, which tell the number to ask for reviews with. */
  reviews?: ReviewsModel
  readonly loads = new Loads(() => [this.detail, this.reviews?.loads])
  /** The user has just written one, and wants to see it. */
  hasNewReview = false
  private readonly exactly: boolean

  constructor(
    life: PageLife,
    readonly place: MapPlace,
    { load, withReviews = false, exactly = false, withoutToday, ...about }: Details<Detail, Subject>,
  ) {
    this.exactly = exactly
    const onOtherDay =
      withoutToday && ((detail: Detail) => withTagsOfToday(withoutToday(detail), place.position))
    const known = async (subject: Subject) => {
      const last = about.known?.(subject)
      if (!onOtherDay) return last
      await closedWaters.recall()
      return asOfToday(last, onOtherDay)
    }
    this.detail = new LoadState<Detail, Subject>(
      life,
      (signal, subject) => learnFollowed(place, () => load(signal, subject)),
      { ...about, known: async subject => fromHere(place, await known(subject)) },
    )
    makeModel<this, 'exactly'>(this, { place: false, follow: false, exactly: false })
    this.follow = new PlaceFollow(life, () => this.reviewed)
    whenFiguresChange(life, this.detail.renew)
    if (onOtherDay) endWithDay(life, this.detail, onOtherDay)
    // What the user follows and has praised depends on who he is.
    life.onEnd(whenUserChanges(this.loads.renew))
    const hasDetail = () => this.detail.value !== undefined
    if (withReviews) life.onEnd(when(hasDetail, () => this.openReviews(life)))
  }

  /** As the details say, else as the map or a list had it; so are address and position. */
  get name(): string {
    return this.detail.value?.name ?? this.place.name
  }

  get address(): string | undefined {
    return this.detail.value?.address ?? this.place.address
  }

  get position(): Gcj02 {
    return this.detail.value?.position ?? this.place.position
  }

  /** Of its hours, as they were told last. */
  get dangers(): readonly Stretch[] {
    return latestDangers.at(this.position, this.detail.value, this.detail.loadedAt)
  }

  get phone(): string | undefined {
    return this.detail.value?.phone
  }

  get identity(): PlaceIdentity {
    const { id, placeType } = this.place
    return { id: this.detail.value?.id ?? id, placeType }
  }

  get reviewed(): ReviewedPlace {
    const { placeType } = this.place
    const reviewType = this.detail.value?.reviewType || placeType
    return { ...this.identity, name: this.name, reviewType }
  }

  /** Gives whether a review was written. Where the place's own page lists none, the user sees it on that of all. */
  async review(): Promise<boolean> {
    const written = await writeReview(this.reviewed)
    if (this.reviews) this.expectReview(written)
    else if (written) void push(userReviewsPage, { place: this.reviewed })
    return written
  }

  expectReview(isNew: boolean) {
    this.hasNewReview = isNew
  }

  /** Opens the form in which the user can correct what the page says. */
  async correct() {
    if (await push(placeFeedbackPage, { place: this.reviewed })) void this.detail.renew()
  }

  call() {
    if (this.phone) void callPhoneNumbers(this.phone)
    else showToast('暂无联系电话')
  }

  navigate() {
    if (this.exactly && !this.detail.value?.position) showToast('位置信息不可用')
    else void navigateWithMapApp(this.name, this.position)
  }

  private openReviews(life: PageLife) {
    this.reviews = new ReviewsModel(life, this.reviewed, 'some')
  }
}

/** An answer that the phone has kept counts the way from where the user was then. */
const fromHere = <Detail extends CommonDetail>(place: MapPlace, last?: Known<Detail>) =>
  last && {
    ...last,
    value: { ...last.value, distance: distanceFromUser(place, last.value.position ?? place.position) },
  }

const withTagsOfToday = <Detail extends CommonDetail>(detail: Detail, place: Gcj02): Detail =>
  detail.tags ? { ...detail, tags: tagsToday(detail.tags, detail.position ?? place) } : detail
