import { Media } from '@capacitor-community/media'
import { PhotoLibrary as Plugin } from '@capgo/capacitor-photo-library'
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { openAppPermissionSettings } from '../../platform/outsideApps'
import type { PhotoInfo } from '../photoInfo'
import { phoneLibrary } from '../photos/phoneLibrary'
import { albumDisplayName } from './albumDisplayName'
import { PhotoGalleryModel } from './PhotoGalleryModel'

vi.mock('@capgo/capacitor-photo-library', () => ({
  PhotoLibrary: {
    checkAuthorization: vi.fn(),
    requestAuthorization: vi.fn(),
    getAlbums: vi.fn(),
    getLibrary: vi.fn(),
    getPhotoUrl: async ({ id }: { id: string }) => ({ webPath: `whole ${id}` }),
    getThumbnailUrl: async ({ id, width }: { id: string; width: number }) => ({
      webPath: `${width} wide ${id}`,
    }),
  },
}))
vi.mock('@capacitor-community/media', () => ({
  Media: { getAlbums: vi.fn(), createAlbum: vi.fn(), savePhoto: vi.fn() },
}))
/** No picture can be read but these. */
const readable = ['whole image:0', '2560 wide image:2']
vi.mock('../../platform/pictures/smallerImage', () => ({
  photoSide: 2560,
  smallerImage: async (photo: Blob) => {
    if (!readable.includes(await photo.text())) throw new Error('图片已损坏')
    return photo
  },
}))
vi.mock('../../platform/outsideApps', () => ({ openAppPermissionSettings: vi.fn(async () => true) }))
vi.mock('../photoLibrary', async () => ({
  photoLibrary: (await import('../photos/phoneLibrary')).phoneLibrary,
}))
let comeBack = (_: boolean) => {}
vi.mock('../../platform/appState', () => ({
  onAppState: (changed: typeof comeBack) => {
    comeBack = changed
    return () => {}
  },
}))

/** Every third of 700 photos is from the camera. */
const assets = Array.from({ length: 700 }, (_, i) => ({
  id: `image:${i}`,
  fileName: `IMG_${i}.jpg`,
  type: 'image' as const,
  width: 4000,
  height: 3000,
  mimeType: 'image/jpeg',
  albumIds: [i % 3 === 0 ? 'camera' : 'chat'],
  ...(i % 2 === 0 && { latitude: 0, longitude: 0 }),
}))
const allow = (state: 'authorized' | 'limited' | 'denied') => {
  vi.mocked(Plugin.checkAuthorization).mockResolvedValue({ state })
  vi.mocked(Plugin.requestAuthorization).mockResolvedValue({ state })
}

let life: PageLife
beforeEach(() => {
  life = new PageLife()
  allow('authorized')
  vi.mocked(Plugin.getAlbums).mockResolvedValue({
    albums: [
      { id: 'camera', title: 'Camera', assetCount: 234 },
      { id: 'chat', title: 'WeiXin', assetCount: 466 },
    ],
  })
  vi.mocked(Plugin.getLibrary).mockImplementation(async ({ offset = 0, limit = 700 } = {}) => ({
    assets: assets.slice(offset, offset + limit),
    totalCount: assets.length,
    hasMore: offset + limit < assets.length,
  }))
})
const open = () => new PhotoGalleryModel(life, phoneLibrary, { most: 3 })

test('an album comes in whole pages, each photo once, also where the phone only reads all photos together', async () => {
  const gallery = open()
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  expect(gallery.albums.value?.map(({ count }) => count)).toEqual([700, 466, 234])
  gallery.show(gallery.albums.value![2]!)
  const album = gallery.photos!
  await vi.waitFor(() => expect(album.items).toHaveLength(80))
  while (album.more) await album.next()
  expect(album.items.map(({ id }) => id)).toEqual(
    assets.filter(({ albumIds }) => albumIds[0] === 'camera').map(({ id }) => id),
  )
  expect(album.items.every(({ position }) => position === undefined)).toBe(true)
})

test('who allows the photos in the settings finds them there', async () => {
  allow('denied')
  const gallery = open()
  await vi.waitFor(() => expect(gallery.access).toBe('denied'))
  await gallery.openSettings()
  expect(openAppPermissionSettings).toHaveBeenCalledOnce()
  allow('limited')
  comeBack(true)
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  expect(gallery.access).toBe('limited')
})

test('a library that says nothing is given up, and asked again', async () => {
  vi.useFakeTimers()
  vi.mocked(Plugin.getLibrary).mockReturnValueOnce(new Promise(() => {}))
  const gallery = open()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(gallery.albums).toMatchObject({ status: 'failed', message: '相册没有回应，请重试' })
  vi.useRealTimers()
  await gallery.albums.reload()
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
})

test('a photo can be given up again, and one too many is refused', async () => {
  const gallery = open()
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  const { selection } = gallery
  const [a, b, c, d] = gallery.photos!.items
  for (const photo of [a!, b!, c!, d!, b!]) selection.toggle(photo)
  expect([a!, b!, c!, d!].map(photo => selection.numberOf(photo))).toEqual([1, undefined, 2, undefined])
})

test('a format that only the phone can read comes as a JPEG, and a damaged photo holds up no other', async () => {
  vi.stubGlobal('fetch', async (address: string) => new Response(address))
  const closed = new Promise(resolve => {
    life = new PageLife(resolve)
  })
  const gallery = open()
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  for (const photo of gallery.photos!.items.slice(0, 3).reverse()) gallery.selection.toggle(photo)
  await gallery.finish()
  const photos = (await closed) as PhotoInfo[]
  expect(await Promise.all(photos.map(({ file }) => file.text()))).toEqual([...readable].reverse())
  expect(popups.toast?.text).toBe('图片已损坏或格式不支持：IMG_1.jpg')
})

test('a photo that is given up while the chosen ones are read takes no other with it', async () => {
  vi.stubGlobal('fetch', async (address: string) => new Response(address))
  const closed = new Promise(resolve => {
    life = new PageLife(resolve)
  })
  const gallery = open()
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  const [a, givenUp, b] = gallery.photos!.items
  for (const photo of [givenUp!, a!, b!]) gallery.selection.toggle(photo)
  const finishing = gallery.finish()
  gallery.selection.toggle(givenUp!)
  await finishing
  const photos = (await closed) as PhotoInfo[]
  expect(await Promise.all(photos.map(({ file }) => file.text()))).toEqual(readable)
})

test('a picture is saved in the app’s own album, which is made once; a refusal is told', async () => {
  vi.stubGlobal(
    'FileReader',
    class {
      result = 'data:'
      onload = () => {}
      readAsDataURL = () => queueMicrotask(() => this.onload())
    },
  )
  const own = { identifier: '/media/Ostrelle', name: 'Ostrelle' }
  vi.mocked(Media.getAlbums)
    .mockResolvedValueOnce({ albums: [] })
    .mockResolvedValue({ albums: [own] })
  const picture = new File(['poster'], 'poster.png')
  await phoneLibrary.save(picture)
  await phoneLibrary.save(picture)
  expect(Media.createAlbum).toHaveBeenCalledOnce()
  expect(Media.savePhoto).toHaveBeenLastCalledWith({
    path: 'data:',
    albumIdentifier: own.identifier,
    fileName: 'poster',
  })
  vi.mocked(Media.savePhoto).mockRejectedValueOnce(
    Object.assign(new Error('denied'), { code: 'accessDenied' }),
  )
  await expect(phoneLibrary.save(picture)).rejects.toThrow('需要相册权限才能保存图片')
})

test.each([
  ['Recently Deleted', '最近删除'],
  ['Camera Roll', '相机'],
  ['All', '所有照片'],
  ['Allegro', 'Allegro'],
])('the album %s is called %s', (name, shown) => expect(albumDisplayName(name)).toBe(shown))
