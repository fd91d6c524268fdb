import {
  eachOnce,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  recordOrNone,
  wholeNumber,
} from '../../base/readers'
import type { ListPage } from './PagedList'

/**
 * Reads one page of a list, as the server gives them.
 * @param pagesUntold how many there are when the answer doesn't say; an empty page ends the list in any case
 */
export function listPage<T extends { id: string }>(item: Reader<T>, pagesUntold = 1): Reader<ListPage<T>> {
  const items = eachOnce(listOf(item), ({ id }) => id)
  return recordOrNone({
    items: named('records', orElse(items, [])),
    pages: orElse(
      map(number, pages => (pages >= 1 ? Math.trunc(pages) : undefined)),
      pagesUntold,
    ),
    total: optional(wholeNumber),
  })
}
