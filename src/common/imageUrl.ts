import { deployment } from '../platform/deployment'
import { anyRecord, type LooseRecord, text } from './values'

/** The whole address of a picture that the server names by its path; empty when there is none. */
export function absoluteImageUrl(value: unknown): string {
  const address = text(value) ?? ''
  if (address.startsWith('//')) return `https:${address}`
  return address.startsWith('/') ? deployment.imageHost + address : address
}

/** Two kinds of image host are in use; each has its own way to ask for a smaller picture. */
const smaller = {
  200: { apic: '?x-oss-process=style/x200', other: '!/both/200x200' },
  500: { apic: '?x-oss-process=style/x500', other: '!/both/500x500' },
}

/** For lists. */
export const thumbnailUrl200 = (address: string) => styledImageUrl(address, 200)

/** For grids. */
export const imageUrl500 = (address: string) => styledImageUrl(address, 500)

function styledImageUrl(address: string, size: keyof typeof smaller): string {
  const hasNoSizes = address === '' || /^(data|blob):/.test(address)
  if (hasNoSizes || /x-oss-process|!\/|!p|!w/.test(address)) return address
  return address + (address.includes('apic') ? smaller[size].apic : smaller[size].other)
}

/** All pictures of a stored review or comment, each once. */
export function collectImageUrls(record: LooseRecord): string[] {
  const values = [record.picList, record.commentPicList, record.images]
  const addresses = values.flatMap(pieces).map(absoluteImageUrl)
  return [...new Set(addresses.filter(address => address !== ''))]
}

function pieces(value: unknown): unknown[] {
  if (typeof value === 'string') return value.split(',')
  if (!Array.isArray(value)) return []
  return value.map(item => {
    const fields = anyRecord(item)
    return fields ? (fields.url ?? fields.picUrl) : typeof item === 'string' ? item : undefined
  })
}
