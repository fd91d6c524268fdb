import { anyRecord, type LooseRecord, map, text } from '../base/readers'
import { deployment } from '../platform/deployment'
import { pictureSource } from '../platform/phoneNetwork'

/** The whole address of a picture that the server names by its path; empty when there is none. */
export function absoluteImageUrl(value: unknown): string {
  const address = text(value) ?? ''
  if (address.startsWith('//')) return `https:${address}`
  return pictureSource(address.startsWith('/') ? deployment.imageHost + address : address)
}

export const picture = map(text, absoluteImageUrl)

/** Two kinds of image host are in use; each has its own way to ask for a smaller picture. */
const smaller = {
  200: { apic: '?x-oss-process=style/x200', other: '!/both/200x200' },
  500: { apic: '?x-oss-process=style/x500', other: '!/both/500x500' },
}

/** For lists. */
export const thumbnailUrl200 = (address: string) => withStyle(address, smaller[200])

/** For grids. One kind of host cuts it to a square. */
export const imageUrl500 = (address: string) => withStyle(address, smaller[500])

/** With all that the photo shows. Hosts of the other kind don't heed this, and give it in its own size. */
export const uncutUrl500 = (address: string) =>
  withStyle(address, { apic: smaller[500].apic, other: smaller[500].apic })

function withStyle(address: string, { apic, other }: (typeof smaller)[200]): string {
  const hasNoSizes = address === '' || /^(data|blob):/.test(address)
  if (hasNoSizes || /x-oss-process|!\/|!p|!w/.test(address)) return address
  return address + (address.includes('apic') ? apic : other)
}

/** The picture as it is, for a host that knows no sizes. */
export function withoutSize(address: string): string {
  const size = Object.values(smaller)
    .flatMap(({ apic, other }) => [apic, other])
    .find(each => address.endsWith(each))
  return size ? address.slice(0, -size.length) : address
}

/** Whole addresses, each once; an entry is an address or holds one. */
export function pictureUrls(list: unknown): string[] {
  const entries: unknown[] = Array.isArray(list) ? list : []
  const addresses = entries.map(entry => {
    const { url, pic, picUrl } = anyRecord(entry) ?? {}
    return absoluteImageUrl(typeof entry === 'string' ? entry : (url ?? pic ?? picUrl))
  })
  return [...new Set(addresses)].filter(address => address !== '')
}

/** All pictures of a stored review or comment; a list may stand as one text. */
export const collectImageUrls = ({ picList, commentPicList, images }: LooseRecord): string[] =>
  pictureUrls(
    [picList, commentPicList, images].flatMap(list => (typeof list === 'string' ? list.split(',') : list)),
  )
