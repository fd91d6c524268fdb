/*
 * Tests the gallery's model together with the real phoneLibrary, over a mocked PhotoAlbum that
 * serves 700 made-up photos. Pictures are told apart by text: the mocked album puts the way of
 * reading and the id into each address, and a stubbed fetch returns that address as the file's
 * content. Each test starts from a new PageLife with access granted, and changes access, timers or
 * life before the step that depends on them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { requestErrorMessage } from '../../net/userTexts'
import { openAppPermissionSettings } from '../../platform/outsideApps'
import type { PhotoInfo } from '../photoInfo'
import { PhotoAlbum } from '../photos/PhotoAlbum'
import { phoneLibrary } from '../photos/phoneLibrary'
import { albumDisplayName } from './albumDisplayName'
import { PhotoGalleryModel } from './PhotoGalleryModel'

vi.mock('../photos/PhotoAlbum', () => ({
  PhotoAlbum: {
    access: vi.fn(),
    askAccess: vi.fn(),
    albums: vi.fn(),
    photos: vi.fn(),
    picture: async ({ id, side }: { id: string; side: number }) => ({ address: `${side} wide ${id}` }),
    original: async ({ id }: { id: string }) => ({ address: `whole ${id}`, type: 'image/jpeg' }),
    save: vi.fn(),
  },
}))
/** No picture can be read but these. */
const readable = ['whole image:0', '2560 wide image:2']
// Image 0 passes as the whole file. Image 2 fails whole and passes only as the 2560 wide picture,
// and image 1 fails both ways.
vi.mock('../../platform/pictures/smallerImage', () => ({
  photoToSend: async (photo: Blob) => {
    if (!readable.includes(await photo.text())) throw new Error('图片已损坏')
    return photo
  },
}))
vi.mock('../../platform/outsideApps', () => ({ openAppPermissionSettings: vi.fn(async () => true) }))
// The import stands inside the factory because vitest moves vi.mock above the file's imports.
vi.mock('../photoLibrary', async () => ({
  photoLibrary: (await import('../photos/phoneLibrary')).phoneLibrary,
}))
/**
 * Holds the listener that was registered last, so a test can call comeBack(true) as if the app had
 * come to the front.
 */
let comeBack = (_: boolean) => {}
vi.mock('../../platform/appState', () => ({
  onAppState: (changed: typeof comeBack) => {
    comeBack = changed
    return () => {}
  },
}))

/** Every third of 700 photos is from the camera. */
const kept = Array.from({ length: 700 }, (_, i) => ({
  id: `image:${i}`,
  name: `IMG_${i}.jpg`,
  width: 3000,
  height: 4000,
  takenAt: 1_767_225_600 - i,
  album: i % 3 === 0 ? 'camera' : 'chat',
}))
/**
 * Sets both calls, so the answer is the same whether access is looked up or asked for.
 */
const allow = (access: 'granted' | 'limited' | 'denied') => {
  vi.mocked(PhotoAlbum.access).mockResolvedValue({ access })
  vi.mocked(PhotoAlbum.askAccess).mockResolvedValue({ access })
}

let life: PageLife
beforeEach(() => {
  life = new PageLife()
  allow('granted')
  // The counts fit `kept`: the indexes 0, 3, ... 699 make 234 camera photos, and the other 466 are
  // in the chat album.
  vi.mocked(PhotoAlbum.albums).mockResolvedValue({
    count: 700,
    albums: [
      { id: 'camera', name: 'Camera', count: 234 },
      { id: 'chat', name: 'WeiXin', count: 466 },
    ],
  })
  // Without an album it serves all photos; past the end the slice is short or empty, which is how
  // the model learns that no page follows.
  vi.mocked(PhotoAlbum.photos).mockImplementation(async ({ album, offset, limit }) => ({
    photos: kept.filter(photo => !album || photo.album === album).slice(offset, offset + limit),
  }))
})
/**
 * Reads `life` when called, so a test may put its own in place first.
 */
const open = () => new PhotoGalleryModel(life, phoneLibrary, { most: 3 })

test('an album comes in whole pages, each photo once', async () => {
  const gallery = open()
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  // The album of all photos leads, and chat stands before camera although the mock lists them the
  // other way round; index 2 is therefore the camera album.
  expect(gallery.albums.value?.map(({ count }) => count)).toEqual([700, 466, 234])
  gallery.show(gallery.albums.value![2]!)
  const album = gallery.photos!
  await vi.waitFor(() => expect(album.items).toHaveLength(80))
  // 234 photos come as pages of 80, 80 and 74; the short third page ends the loop.
  while (album.more) await album.next()
  expect(album.items.map(({ id }) => id)).toEqual(
    kept.filter(({ album }) => album === 'camera').map(({ id }) => id),
  )
})

test('who allows the photos in the settings finds them there', async () => {
  allow('denied')
  const gallery = open()
  await vi.waitFor(() => expect(gallery.access).toBe('denied'))
  await gallery.openSettings()
  expect(openAppPermissionSettings).toHaveBeenCalledOnce()
  // Access changes only after openSettings has returned, because that method checks the permission
  // itself. The reload is thus left to comeBack.
  allow('limited')
  comeBack(true)
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  expect(gallery.access).toBe('limited')
})

test('a library that says nothing is given up, and asked again', async () => {
  vi.useFakeTimers()
  // Never settles, but for one call only: the reload further down gets the albums from beforeEach
  // again.
  vi.mocked(PhotoAlbum.albums).mockReturnValueOnce(new Promise(() => {}))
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
  // a, b and c get the numbers 1, 2 and 3, d is refused as the fourth, and the second toggle of b
  // removes it, so c moves up to 2.
  for (const photo of [a!, b!, c!, d!, b!]) selection.toggle(photo)
  expect([a!, b!, c!, d!].map(photo => selection.numberOf(photo))).toEqual([1, undefined, 2, undefined])
})

test('a format that only the phone can read comes as a JPEG, and a damaged photo holds up no other', async () => {
  vi.stubGlobal('fetch', async (address: string) => new Response(address))
  // The new life must be there before open(), since the model keeps the one it is given. Its
  // callback receives what finish() closes the page with.
  const closed = new Promise(resolve => {
    life = new PageLife(resolve)
  })
  const gallery = open()
  await vi.waitFor(() => expect(gallery.photos?.items).toHaveLength(80))
  // Chosen in the order 2, 1, 0, so the result must be image 2 and then image 0: it follows the
  // choice, not the album. Image 1 is only named in the toast.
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
  // Not awaited yet: finish() runs up to its first wait, so image 1, chosen first, is already
  // being read when the next line gives it up. The two others must still come, in the order in
  // which they were chosen.
  const finishing = gallery.finish()
  gallery.selection.toggle(givenUp!)
  await finishing
  const photos = (await closed) as PhotoInfo[]
  expect(await Promise.all(photos.map(({ file }) => file.text()))).toEqual(readable)
})

test.each([
  ['denied', '需要相册权限才能保存图片'],
  ['full', '手机空间不足，请清理后重试'],
])('a picture that the phone does not take (%s) says why', async (code, reason) => {
  vi.stubGlobal(
    'FileReader',
    class {
      /**
       * Only the part after the comma is expected as `data` below.
       */
      result = 'data:image/png;base64,cG9zdGVy'
      onload = () => {}
      /**
       * Calls onload in a microtask, so a handler that is set right after readAsDataURL is still
       * found.
       */
      readAsDataURL = () => queueMicrotask(() => this.onload())
    },
  )
  const picture = new File(['poster'], 'poster.png', { type: 'image/png' })
  await phoneLibrary.save(picture)
  expect(PhotoAlbum.save).toHaveBeenLastCalledWith({
    name: 'poster.png',
    type: 'image/png',
    data: 'cG9zdGVy',
  })
  // The refusal carries its reason in `code`, from which the user's text must follow; it holds for
  // one call, after a save that succeeded.
  vi.mocked(PhotoAlbum.save).mockRejectedValueOnce(Object.assign(new Error(code), { code }))
  const refusal = await phoneLibrary.save(picture).catch(error => error)
  expect(requestErrorMessage(refusal)).toBe(reason)
})

// Allegro begins with All but keeps its name, so a known name must match as a whole.
test.each([
  ['Recently Deleted', '最近删除'],
  ['Camera Roll', '相机'],
  ['All', '所有照片'],
  ['Allegro', 'Allegro'],
])('the album %s is called %s', (name, shown) => expect(albumDisplayName(name)).toBe(shown))
