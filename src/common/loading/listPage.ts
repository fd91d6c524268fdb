import { listOf, map, named, number, optional, orElse, type Reader, record, wholeNumber } from '../values'
import type { ListPage } from './PagedList'

/** Reads one page of a list, as the server gives them. */
export const listPage = <T>(item: Reader<T>): Reader<ListPage<T>> =>
  record({
    items: named('records', orElse(listOf(item), [])),
    pages: orElse(
      map(number, pages => Math.max(1, Math.trunc(pages))),
      1,
    ),
    total: optional(wholeNumber),
  })
