import { placeKind } from '../../shared/placeKind'
import type { MapPlace } from '../place'
import type { ReviewSubject } from './api'

/** What reviews and corrections need to know of a place. */
export interface ReviewedPlace extends Pick<MapPlace, 'id' | 'placeType' | 'name'> {
  /** The number by which the server sorts them. */
  reviewType: number
}

/**
 * Under which type the server has the reviews of a place. For some kinds it depends on the use: `some` for the place's
 * own page, `all` for the page that lists every review, `write` for a new one.
 */
export function reviewSubject(
  { id, placeType, reviewType }: ReviewedPlace,
  use: 'some' | 'all' | 'write',
): ReviewSubject {
  if (placeType === placeKind.fishingGround && use !== 'write') return { type: 3, id }
  const isServed = placeType === placeKind.shop || placeType === placeKind.market
  return { type: isServed && use !== 'all' ? placeType : reviewType, id }
}
