/*
 * Implements `PhotoLibrary` on the phone through the native `PhotoAlbum` plugin. Most calls go
 * through `answered`, which sets a time limit and checks the answer's form. For pictures and
 * originals the plugin gives an address, and `download` fetches the bytes from it where a `Blob`
 * is wanted. Asking for access and saving bypass `answered`, so neither has its limit.
 */
import { Capacitor } from '@capacitor/core'
import { dataAddressOf } from '../../base/dataAddress'
import {
  listOf,
  moment,
  number,
  oneOf,
  optional,
  orElse,
  record,
  text,
  textOrEmpty,
} from '../../base/readers'
import { inTime } from '../../platform/inTime'
import { openAppPermissionSettings } from '../../platform/outsideApps'
import { fetchByBrowser } from '../../platform/phoneNetwork'
import { PhotoAlbum } from './PhotoAlbum'
import { allPhotos, type LibraryPhoto, type PhotoLibrary, photosOfPage } from './PhotoLibrary'

const readAccess = record({ access: oneOf('granted', 'limited', 'denied') })
const readAlbums = record({
  count: number,
  albums: listOf(record({ id: text, name: textOrEmpty, count: number })),
})
const readPhotos = record({
  photos: listOf(
    record({
      id: text,
      name: textOrEmpty,
      width: orElse(number, 0),
      height: orElse(number, 0),
      seconds: optional(number),
      takenAt: optional(moment),
    }),
  ),
})
const readPicture = record({ address: text })
const readOriginal = record({ address: text, type: textOrEmpty })

/** The phone may never answer; the user then reads so, and does not wait for ever. */
async function answered<T>(answer: Promise<unknown>, read: (value: unknown) => T | undefined): Promise<T> {
  // An answer that the reader cannot make sense of ends with the same message as one that takes
  // over 20 seconds.
  const value = read(await inTime(answer, 20_000, '相册没有回应，请重试'))
  if (value === undefined) throw new Error('相册没有回应，请重试')
  return value
}

async function picture({ id }: LibraryPhoto, side: number): Promise<string> {
  return (await answered(PhotoAlbum.picture({ id, side }), readPicture)).address
}

async function download(address: string): Promise<Blob> {
  const answer = await fetchByBrowser(address)
  // `fetch` does not reject for an HTTP error status, so without this the error's body would pass
  // for a picture.
  if (!answer.ok) throw new Error('图片已不在相册中')
  return answer.blob()
}

/** In the words that the rest of the app knows. */
function refusalOf(error: unknown): unknown {
  // Only the codes `denied` and `full` are translated; any other error passes through unchanged.
  const { code } = error as { code?: string }
  if (code === 'denied') return new Error('需要相册权限才能保存图片')
  return code === 'full' ? new DOMException('No room for the picture', 'QuotaExceededError') : error
}

export const phoneLibrary: PhotoLibrary = {
  settingsGiveAll: true,
  access: async () => (await answered(PhotoAlbum.access(), readAccess)).access,
  // The user may take his time.
  askAccess: async () => readAccess(await PhotoAlbum.askAccess())?.access ?? 'denied',
  async albums() {
    const { count, albums } = await answered(PhotoAlbum.albums({}), readAlbums)
    if (count === 0) return []
    // The album of all photos stays in front, the others follow with the fullest first: counts of
    // 5, 40 and 12 come out as 40, 12, 5.
    return [{ id: allPhotos, name: 'All photos', count }, ...albums.sort((a, b) => b.count - a.count)]
  },
  async photos(albumId, page, withVideos) {
    // The id `all` is the app's own, so the plugin gets no album instead.
    const album = albumId === allPhotos ? undefined : albumId
    // Pages count from 1 and offsets from 0: page 1 begins at 0, page 3 at 160.
    const range = { offset: (page - 1) * photosOfPage, limit: photosOfPage }
    return (await answered(PhotoAlbum.photos({ album, ...range, withVideos }), readPhotos)).photos
  },
  thumbnail: picture,
  async file({ id }) {
    const { address, type } = await answered(PhotoAlbum.original({ id }), readOriginal)
    const file = await download(Capacitor.convertFileSrc(address))
    // A `Blob` cannot change its type, so a slice over its whole length carries the one that the
    // plugin named.
    return file.slice(0, file.size, type)
  },
  // Reuses the thumbnail call with a large side, so this is a picture of about that size and not
  // the full original.
  readable: async photo => download(await picture(photo, 2560)),
  chooseMore: async () => false,
  openSettings: openAppPermissionSettings,
  async save(file) {
    const { name, type } = file
    // The plugin takes the bare data: of `data:image/png;base64,AAAA` only `AAAA` is sent. Base64
    // has no commas, so the split cannot cut it short.
    const [, data = ''] = (await dataAddressOf(file)).split(',')
    try {
      await PhotoAlbum.save({ name, type, data })
    } catch (error) {
      throw refusalOf(error)
    }
  },
}
