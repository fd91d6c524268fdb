import { listOf, text } from '../../src/base/readers'
import type { Params } from '../params'

/** Of the addresses in a field, a list or a text with commas, the paths of those that lie on our own image host. */
export const ownPictures = (params: Params, field: string): string[] =>
  (listOf(text)([params.all[field]].flat()) ?? [])
    .flatMap(addresses => addresses.split(','))
    .flatMap(address => /\/files\/[\w-]+\.jpg$/.exec(address.trim()) ?? [])
