import {
  eachOnce,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  record,
  wholeNumber,
} from '../../base/values'
import type { ListPage } from './PagedList'

/** Reads one page of a list, as the server gives them. */
export function listPage<T extends { id: string }>(item: Reader<T>): Reader<ListPage<T>> {
  const items = eachOnce(listOf(item), ({ id }) => id)
  return record({
    items: named('records', orElse(items, [])),
    pages: orElse(
      map(number, pages => Math.max(1, Math.trunc(pages))),
      1,
    ),
    total: optional(wholeNumber),
  })
}
