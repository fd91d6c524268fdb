/*
 * Runs the uploads on the real list of waiting photos, kept in a fake IndexedDB; the upload
 * itself, the app's state and `fetch` are faked. `add` stores photos for catch 7, `start` lets the
 * queue run in the background, and the tests then wait for what the list says of each photo.
 * Nothing here empties the database between tests, so photos of earlier ones remain, and some
 * tests look only at the last.
 */
import { bytesOf } from './bytes.testing'
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiException, ImageHostException, networkFailure } from '../../net/errors'
import { uploadFile } from '../../net/upload'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { writeRecords } from '../../store/writeRecords'
import { uploadPhoto, uploadPhotos } from './uploadPhotos'
import { addPhoto, fileOfPhoto, photosOf, waitingPhotos } from './waitingPhotos'

vi.mock('../../net/upload', () => ({ uploadFile: vi.fn() }))
vi.mock('../../platform/appState', () => ({ onAppState: () => () => {} }))
const upload = vi.mocked(uploadFile)

const signIn = async (id: string) => {
  await session.saveLoginResult({ token: `token-${id}`, id })
  handRecordsTo(id)
}
let life: AbortController

beforeEach(async () => {
  vi.stubGlobal('addEventListener', vi.fn())
  vi.stubGlobal('removeEventListener', vi.fn())
  // Has no content type, so `isThere` takes a photo for lost unless a test answers otherwise.
  vi.stubGlobal('fetch', async () => new Response())
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  await signIn('li')
  // The address is made of the file's own bytes: photo 'a' gets '/files/a.jpg', which shows whose
  // file was sent.
  upload.mockReset().mockImplementation(async file => `/files/${await (file as Blob).text()}.jpg`)
  life = new AbortController()
})
// Stops the queue, or it would go on sending during the next test.
afterEach(() => life.abort())

async function add(...names: string[]) {
  for (const name of names)
    await writeRecords(write => void addPhoto(write, bytesOf(name), { kind: 'catch', recordId: '7' }))
}

/**
 * The queue is stopped by the signal, and a rejection that this causes must not fail a test.
 */
const start = () => uploadPhotos('catch', life.signal).catch(() => undefined)

test('photos go in their order, let one pass that fails, which goes again under the same id, and one that is refused stays behind', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // The first try of 'a' fails in a way that may pass, so it stays in the queue while the others
  // go.
  upload.mockRejectedValueOnce(networkFailure())
  // For 'b'. This code counts as a refusal, so it is not tried again.
  upload.mockRejectedValueOnce(new ApiException('上传失败: HTTP 415', 415, '图片已损坏'))
  // Once may be a leave that has run out while the phone slept.
  for (let tries = 0; tries < 3; tries++)
    upload.mockRejectedValueOnce(new ImageHostException('上传失败: HTTP 403', 403))
  await add('a', 'b', 'c')
  void start()
  await vi.waitFor(() => expect(upload).toHaveBeenCalled())
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  // The refusal of 'b' repeats the host's own words. The bare 403 of 'c' has none, so a general
  // sentence stands in for the status code.
  const expected = [
    { address: '/files/a.jpg' },
    { refusal: '图片已损坏' },
    { refusal: '上传失败，请稍后重试' },
  ]
  await vi.waitFor(() => expect(photosOf('catch', '7')).toMatchObject(expected), 10_000)
  // The calls are a, b, c, c, a, a. Two of the 403s refuse 'c'; the third meets the second turn of
  // 'a', whose immediate repeat succeeds. So index 4 is 'a' again, and must carry its first id.
  const ids = upload.mock.calls.map(([, , options]) => options?.uploadId)
  expect(ids[4]).toBe(ids[0])
})

test('while a full phone cannot note that a photo is up, only that is tried again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Stored before `put` is made to fail, or the photo itself would find no room.
  await add('f')
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  void start()
  await vi.waitFor(() => expect(upload).toHaveBeenCalledOnce())
  // Lets several tries to note the address fail.
  await vi.advanceTimersByTimeAsync(60_000)
  full.mockRestore()
  // Long enough to outlast the pause that has grown meanwhile.
  await vi.advanceTimersByTimeAsync(3_600_000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(photosOf('catch', '7').at(-1)).toMatchObject({ address: '/files/f.jpg' }))
  // The address was kept in memory, so the later tries only wrote it down and didn't send the file
  // again.
  expect(upload).toHaveBeenCalledOnce()
})

test('a photo waits for its own account', async () => {
  let answer = (_: string) => {}
  // Holds the first upload open, so that the account can change while it runs.
  upload.mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  await add('d')
  void start()
  await vi.waitFor(() => expect(upload).toHaveBeenCalledOnce())
  await session.logout()
  await signIn('wang')
  // The answer for li's photo comes while wang is signed in.
  answer('/files/late.jpg')
  await waitingPhotos.load()
  // Gives the late answer time to reach wang's list, if it wrongly could.
  await new Promise(done => setTimeout(done, 50))
  expect(waitingPhotos.items).toEqual([])
  await session.logout()
  await signIn('li')
  // This is the address of a second upload, not the late one: the same queue has sent the photo
  // anew once its owner was back.
  await vi.waitFor(() => expect(waitingPhotos.items.at(-1)).toMatchObject({ address: '/files/d.jpg' }))
})

test('a photo that its form hands over while it goes up belongs to the new record, and has its address', async () => {
  let answer = (_: string) => {}
  upload.mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  await add('e')
  void start()
  await vi.waitFor(() => expect(upload).toHaveBeenCalledOnce())
  const { id } = photosOf('catch', '7').at(-1)!
  // Moves the photo to another record during its upload. The address is later added to the photo
  // as it is then, so record 8 is not overwritten with 7.
  await writeRecords(write => write.update(waitingPhotos, id, photo => ({ ...photo, recordId: '8' })))
  answer('/files/e.jpg')
  await vi.waitFor(() => expect(photosOf('catch', '8')).toMatchObject([{ id, address: '/files/e.jpg' }]))
})

test('a full phone lets go of photos that the server has before it loses a change', async () => {
  const [sent, lost, waiting] = ['sent', 'lost by the server', 'waiting']
  for (const id of [sent, lost, waiting])
    await writeRecords(write => void addPhoto(write, bytesOf(id), { id, kind: 'map_object', recordId: 'm' }))
  const as = '/files/a.jpg'
  // Only a photo with both `sent` and an address may be dropped. The next one has lost its address
  // and has to go up again, so the phone must keep it.
  await waitingPhotos.put({ ...waitingPhotos.get(sent)!, address: as, sent: { as, at: 1 } })
  await waitingPhotos.put({ ...waitingPhotos.get(lost)!, sent: { as, at: 1 } })
  // Fails once only: the write succeeds when it is repeated after room was made.
  const full = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementationOnce(() => {
    throw new DOMException('', 'QuotaExceededError')
  })
  await add('new')
  full.mockRestore()
  expect(photosOf('map_object', 'm').map(({ id }) => id)).toEqual([lost, waiting])
  // The bytes have to go with the entry, as they are what takes the room.
  expect(await fileOfPhoto(sent)).toBeUndefined()
  expect(photosOf('catch', '7')).not.toEqual([])
})

test('a photo goes again to a server that was put back only if that has lost it', async () => {
  const sent = { as: '/files/a.jpg', at: 1 }
  // Has `sent` but no address; with one, `uploadPhoto` would return it without asking the server.
  const photo = { id: 'old', kind: 'map_object', recordId: 'm', sent } as const
  await writeRecords(write => void addPhoto(write, bytesOf('old'), photo))
  const answers = (headers: HeadersInit) => vi.stubGlobal('fetch', async () => new Response('', { headers }))
  // An image at the old address proves that the server still has the photo.
  answers({ 'content-type': 'image/jpeg' })
  expect(await uploadPhoto(photo, life.signal)).toBe(sent.as)
  expect(upload).not.toHaveBeenCalled()
  // Some hotels' networks answer whatever is asked.
  answers({ 'content-type': 'text/html' })
  // The first call noted an address in the list, but this object still has none, so the server is
  // asked again. A page instead of an image doesn't count, and the file goes up.
  await uploadPhoto(photo, life.signal)
  expect(upload).toHaveBeenCalledOnce()
})
