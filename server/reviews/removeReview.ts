import type { Stores } from '../stores'

/** With its photos. False when there is none. */
export function removeReview(
  { reviews, pictures }: Pick<Stores, 'reviews' | 'pictures'>,
  id: number,
): boolean {
  const gone = reviews.remove(id)
  if (gone) pictures.remove(gone.pictures, gone.userId)
  return gone !== undefined
}
