import { catchChanges } from '../caught/catchChanges'
import type { PageLife } from '../common/PageLife'
import { reviewChanges } from './reviews/reviewChanges'

/** Runs each time that the user has changed what a place's figures are counted from, on whatever page. */
export function whenFiguresChange(life: PageLife, run: () => unknown) {
  for (const changes of [catchChanges, reviewChanges]) changes.follow(life, run)
}
