import { registerPlugin } from '@capacitor/core'
import { Media } from '@capacitor-community/media'
import { PhotoLibrary as Plugin } from '@capgo/capacitor-photo-library'
import { readWgs84 } from '../../base/coordinates'
import { flat, listOf, map, number, optional, orElse, record, text, textOrEmpty } from '../../base/readers'
import { inTime } from '../../platform/inTime'
import { openAppPermissionSettings } from '../../platform/outsideApps'
import {
  type Album,
  allPhotos,
  type LibraryAccess,
  type LibraryPhoto,
  type PhotoLibrary,
  photosOfPage,
} from './PhotoLibrary'

/** Part of the packaged app: Android hides where a photo was taken from those who have not asked for it. */
const PhotoPositions = registerPlugin<{ requestPermissions(): Promise<unknown> }>('PhotoPositions')

const readAlbum = record({ id: text, title: textOrEmpty, assetCount: orElse(number, 0) })
const readAsset = record({
  id: text,
  fileName: textOrEmpty,
  type: orElse(text, 'image'),
  duration: orElse(number, 0),
  width: orElse(number, 0),
  height: orElse(number, 0),
  creationDate: optional(map(text, time => (Number.isNaN(Date.parse(time)) ? undefined : new Date(time)))),
  position: optional(flat(readWgs84)),
  albumIds: orElse(listOf(text), []),
})

/** The plugin may never answer; the user then reads so, and does not wait for ever. */
const answered = <T>(answer: Promise<T>) => inTime(answer, 20_000, '相册没有回应，请重试')

/** `notDetermined`: the user has not been asked yet. */
const accessOf = ({ state }: { state: string }): LibraryAccess =>
  state === 'authorized' ? 'granted' : state === 'limited' ? 'limited' : 'denied'

/** Without thumbnails: the plugin would make all of them before it answers. */
const read = (range: { offset: number; limit: number; includeVideos?: boolean }) =>
  answered(Plugin.getLibrary({ ...range, includeAlbumData: true, thumbnailWidth: 0, thumbnailHeight: 0 }))

/** Where each page of an album begins in the whole library, since the plugin cannot read a single album. */
const beginnings = new Map<string, number[]>()

/** So many photos of all albums are looked through at once for those of one. */
const searchedAtOnce = 400

async function photos(albumId: string, page: number, includeVideos = false): Promise<LibraryPhoto[]> {
  const album = `${albumId} ${includeVideos}`
  const limit = albumId === allPhotos ? photosOfPage : searchedAtOnce
  const begins = (page > 1 && beginnings.get(album)) || [0]
  beginnings.set(album, begins)
  let next = begins[page - 1] ?? 0
  const found: LibraryPhoto[] = []
  for (let more = true; more && found.length < photosOfPage; ) {
    const { assets, hasMore } = await read({ offset: next, limit, includeVideos })
    for (const asset of assets) {
      if (found.length === photosOfPage) break
      next++
      const photo = readAsset(asset)
      if (photo && (albumId === allPhotos || photo.albumIds.includes(albumId))) found.push(photoOf(photo))
    }
    more = hasMore && assets.length > 0
  }
  begins[page] = next
  return found
}

const photoOf = (asset: NonNullable<ReturnType<typeof readAsset>>): LibraryPhoto => ({
  id: asset.id,
  name: asset.fileName,
  width: asset.width,
  height: asset.height,
  seconds: asset.type === 'video' ? asset.duration : undefined,
  takenAt: asset.creationDate,
  position: asset.position,
})

/** In the photo's own proportions: the plugin stretches a picture to any others. */
async function smaller({ id, width, height }: LibraryPhoto, side: number, quality: number): Promise<string> {
  const factor = side / Math.max(width, height, 1)
  const size = (length: number) => Math.max(1, Math.round(length * factor)) || side
  const { webPath } = await answered(
    Plugin.getThumbnailUrl({ id, width: size(width), height: size(height), quality }),
  )
  return webPath
}

async function download(address: string): Promise<Blob> {
  const answer = await fetch(address)
  if (!answer.ok) throw new Error('图片已不在相册中')
  return answer.blob()
}

const albumName = 'Ostrelle'

/** The app's own album, where it may store without being asked. */
async function ownAlbum(): Promise<string> {
  const find = async () => (await Media.getAlbums()).albums.find(({ name }) => name === albumName)?.identifier
  const known = await find()
  if (known) return known
  await Media.createAlbum({ name: albumName })
  const made = await find()
  if (!made) throw new Error('无法创建相册')
  return made
}

const asDataUrl = (file: Blob) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })

export const phoneLibrary: PhotoLibrary = {
  settingsGiveAll: true,
  access: async () => accessOf(await Plugin.checkAuthorization()),
  askAccess: async () => accessOf(await Plugin.requestAuthorization()),
  async albums() {
    await PhotoPositions.requestPermissions().catch(() => undefined)
    const [{ totalCount }, { albums }] = await Promise.all([
      read({ offset: 0, limit: 1 }),
      answered(Plugin.getAlbums()),
    ])
    if (totalCount === 0) return []
    const own = (listOf(readAlbum)(albums) ?? []).map(
      ({ id, title, assetCount }): Album => ({ id, name: title, count: assetCount }),
    )
    own.sort((a, b) => b.count - a.count)
    return [{ id: allPhotos, name: 'All photos', count: totalCount }, ...own]
  },
  photos,
  thumbnail: (photo, side) => smaller(photo, side, 0.8),
  file: async ({ id }) => download((await answered(Plugin.getPhotoUrl({ id }))).webPath),
  readable: async photo => download(await smaller(photo, 2560, 0.9)),
  chooseMore: async () => false,
  openSettings: openAppPermissionSettings,
  async save(picture) {
    const fileName = picture.name.replace(/\.\w+$/, '')
    const path = await asDataUrl(picture)
    try {
      await Media.savePhoto({ path, albumIdentifier: await ownAlbum(), fileName })
    } catch (error) {
      if ((error as { code?: string }).code === 'accessDenied') throw new Error('需要相册权限才能保存图片')
      throw error
    }
  },
}
