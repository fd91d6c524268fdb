import { requireSignIn } from '../../navigation/requireSignIn'
import { push } from '../../navigation/stack'
import { reviewComposerPage } from '../pages'
import type { ReviewedPlace } from './reviewedPlace'

/** Opens the form, after the login if need be. Gives whether a review was written. */
export const writeReview = async (place: ReviewedPlace): Promise<boolean> =>
  (await requireSignIn()) && (await push(reviewComposerPage, { place })) === true
