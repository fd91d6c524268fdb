/*
 * Follows photos from the album into a form, then into the stored rows of a record or up to the
 * image host. The picker, the shrinking and the upload are mocked, while waitingPhotos and
 * writeRecords are real and work on a fake database. So the tests see how a form and its stored
 * rows affect each other.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { popups } from '../common/popups/toast'
import { ImageHostException } from '../net/errors'
import { uploadFile } from '../net/upload'
import { pickImages } from '../platform/imagePicker'
import { withStampComment } from '../shared/stampMark'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { writeRecords } from '../store/writeRecords'
import { AttachedPhotos } from './AttachedPhotos'
import { systemAlbum } from './choosePhotos'
import { fileOfPhoto, photosOf, removePhoto, waitingPhotos } from './uploads/waitingPhotos'

vi.mock('../common/popups/dialogs', () => ({}))
vi.mock('../net/upload', () => ({ uploadFile: vi.fn() }))
vi.mock('../platform/imagePicker', () => ({ pickImages: vi.fn() }))
// The prefix shows that the form holds the smaller photo, not the chosen file.
vi.mock('../platform/pictures/smallerImage', () => ({
  photoToSend: async (photo: Blob) => {
    if ((await photo.text()) === 'damaged') throw new Error('图片已损坏')
    return new Blob([`small ${await photo.text()}`])
  },
}))

const photo = (name: string) => new File([name], `${name}.jpg`, { lastModified: 1_780_000_000_000 })
/**
 * Answers a single look into the album, so it has to come before the add() that it is meant for.
 */
const choose = (...names: string[]) => vi.mocked(pickImages).mockResolvedValueOnce(names.map(photo))
const marker = { kind: 'map_object', recordId: '7' } as const
const form = { most: 3, sources: { 从相册选择: systemAlbum } }

beforeEach(async () => {
  await openPreferences(memoryStorage())
  await waitingPhotos.load()
})

test('a form takes each photo once, as many as it has room for, and skips a damaged one', async () => {
  const photos = new AttachedPhotos(form, ['https://a/1.jpg'])
  // One stored photo leaves room for two: a and bb fill it, the second a has the same hash, and
  // ccc meets the full form.
  choose('a', 'damaged', 'a', 'bb', 'ccc')
  await photos.add()
  expect(photos.photos).toHaveLength(3)
  expect(await Promise.all(photos.pictures.slice(1).map(each => (each as Blob).text()))).toEqual([
    'small a',
    'small bb',
  ])
  expect(popups.toast?.text).toBe('最多上传3张图片')
  // Without room the form only shows its toast, and the picker stays closed.
  await photos.add()
  expect(pickImages).toHaveBeenCalledOnce()
})

test('a photo that bears its place is known by its file, whatever that is called', async () => {
  const stamped = withStampComment(new Blob(['\xff\xd8 a JPEG']))
  vi.mocked(pickImages).mockResolvedValueOnce([new File([stamped], '1000012345.jpg'), photo('other')])
  const photos = new AttachedPhotos(form)
  await photos.add()
  expect(photos.references.map(each => each.startsWith('local://watermark_'))).toEqual([true, false])
})

test('a photo that goes up while its record is edited keeps its address, and one taken off is forgotten', async () => {
  const first = new AttachedPhotos(form)
  choose('up', 'off')
  await first.add()
  await writeRecords(write => first.keep(write, marker))
  const [up = '', off = ''] = first.references
  expect(waitingPhotos.items).toHaveLength(2)

  const later = new AttachedPhotos(form, [up, off])
  const [row] = waitingPhotos.items
  // Plays the backup that sends the photo meanwhile; from then on sent.as stands for it in the
  // references.
  await waitingPhotos.put({ ...row!, address: 'https://a/up.jpg', sent: { as: '/files/up.jpg', at: 1 } })
  later.remove(1)
  choose('new')
  await later.add()
  await writeRecords(write => later.keep(write, marker))
  expect(later.references).toEqual(['/files/up.jpg', expect.stringMatching(/^local:/)])
  expect(await fileOfPhoto(off.replace('local://', ''))).toBeUndefined()
})

test('a catch that goes out while its form is open leaves the form as it is', async () => {
  const photos = new AttachedPhotos(form)
  choose('caught')
  await photos.add()
  await writeRecords(write => photos.keep(write, { kind: 'catch', recordId: 'd1' }))
  const before = photos.references
  const [row] = photosOf('catch', 'd1')
  await waitingPhotos.put({ ...row!, address: 'https://a/caught.jpg' })
  // The row is gone, but the form still has the photo with its own id and file.
  await writeRecords(write => removePhoto(write, row!.id))
  expect(photos.references).toEqual(before)
})

test('a form that is emptied for the next record leaves the photos of the last one alone', async () => {
  const photos = new AttachedPhotos(form)
  for (const recordId of ['8', '9']) {
    choose(recordId)
    await photos.add()
    await writeRecords(write => photos.keep(write, { kind: 'map_object', recordId }))
    // Without this the next keep would find the photo of 8 still in the form and hand it to 9,
    // giving 0 and 2.
    photos.clear()
  }
  expect(['8', '9'].map(id => photosOf('map_object', id).length)).toEqual([1, 1])
})

// A detail that differs from the message is shown as it is; otherwise a general sentence replaces
// the status code.
test.each([
  ['图片已损坏', '图片已损坏'],
  [undefined, '图片上传失败，请重试'],
])('of what the image host answers, the user reads words alone: %s', async (detail, told) => {
  const photos = new AttachedPhotos(form)
  choose('a')
  await photos.add()
  // This photo was never kept, so it has no waiting row and goes up through uploadFile.
  vi.mocked(uploadFile).mockRejectedValueOnce(new ImageHostException('上传失败: HTTP 415', 415, detail))
  await expect(photos.upload(new AbortController().signal)).rejects.toThrow(told)
})
