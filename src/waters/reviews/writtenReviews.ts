import { reaction } from 'mobx'
import { makeModel } from '../../common/model'
import type { PageLife } from '../../navigation/PageLife'

/** How many reviews the user has written since the start, by place: whatever shows stars asks anew with each. */
class WrittenReviews {
  private readonly counts = new Map<string, number>()

  constructor() {
    makeModel(this)
  }

  of(placeId: string): number {
    return this.counts.get(placeId) ?? 0
  }

  add(placeId: string) {
    this.counts.set(placeId, this.of(placeId) + 1)
  }
}

export const writtenReviews = new WrittenReviews()

/** Runs after each review that the user writes about this place, on whatever page. */
export const whenReviewed = (life: PageLife, placeId: string, run: () => void) =>
  life.onEnd(reaction(() => writtenReviews.of(placeId), run))
