import { placeKind } from '../../common/placeKind'
import type { MapPlace } from '../place'
import type { ReviewSubject } from './api'

/** A place of any kind, as far as reviews and corrections care. */
export interface ReviewedPlace extends Pick<MapPlace, 'id' | 'placeType' | 'name'> {
  /** The number by which the server sorts them. */
  reviewType: number
}

/**
 * Whose reviews the server is asked for, or given. Some kinds of places it knows there under another number than their
 * own. A place's own page shows some of its reviews, another one all.
 */
export function reviewSubject(
  { id, placeType, reviewType }: ReviewedPlace,
  use: 'some' | 'all' | 'write',
): ReviewSubject {
  if (placeType === placeKind.fishingGround && use !== 'write') return { type: 3, id }
  const isServed = placeType === placeKind.shop || placeType === placeKind.market
  return { type: isServed && use !== 'all' ? placeType : reviewType, id }
}
