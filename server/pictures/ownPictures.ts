import { listOf, text } from '../../src/base/readers'
import { serverCode } from '../../src/shared/serverCode'
import { refuse } from '../answers'
import type { Params } from '../params'
import type { Pictures } from './pictures'

/** Of the addresses in a field, a list or a text with commas, the paths of those that lie on our own image host. */
export const ownPictures = (params: Params, field: string): string[] =>
  (listOf(text)([params.all[field]].flat()) ?? [])
    .flatMap(addresses => addresses.split(','))
    .flatMap(address => /\/files\/[\w-]+\.jpg$/.exec(address.trim()) ?? [])

/** Of a server that was put back, phones may name photos that it doesn't have any more. They send them again then. */
export function refuseMissing(pictures: Pictures, addresses: readonly string[]) {
  if (!addresses.every(pictures.has)) refuse('照片没有上传成功，请重试', serverCode.photosMissing)
}
