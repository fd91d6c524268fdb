/*
 * Follows a reply from writing to sending when uploads, the save or the login get in the way.
 * Drafts and photos go through the real stores, on a fake IndexedDB and in-memory storage; the
 * server calls and the image picker are mocked. Opening a composer again for the same ticket
 * stands for coming back later, and shows what was kept. The cases cover retries without repeated
 * uploads, leaving the page during a send, and a change of user.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { ApiException, networkFailure } from '../../net/errors'
import { uploadFile } from '../../net/upload'
import { pickImages } from '../../platform/imagePicker'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo } from '../../store/recordOwner'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { saveTicket } from '../api'
import { TicketComposer } from './TicketComposer'

vi.mock('../api', () => ({ saveTicket: vi.fn() }))
vi.mock('../../net/upload', () => ({ uploadFile: vi.fn() }))
vi.mock('../../common/popups/dialogs', () => ({}))
vi.mock('../../platform/imagePicker', () => ({ pickImages: vi.fn() }))
// The photo passes through unchanged, so the upload mock can still read its content.
vi.mock('../../platform/pictures/smallerImage', () => ({
  photoToSend: async (photo: Blob) => photo,
}))
const life = new PageLife(() => {})
const save = vi.mocked(saveTicket)
const upload = vi.mocked(uploadFile)

/**
 * The login alone is not enough here: the stored records must also be handed to the user, or
 * drafts would not follow him.
 */
async function signIn(id: string) {
  await session.saveLoginResult({ token: `token-${id}`, id })
  handRecordsTo(id)
}

beforeEach(async () => {
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  await signIn('li')
  save.mockReset().mockResolvedValue(undefined)
  // The address is made from the content of the file: a photo holding 'a' becomes `/files/a.jpg`,
  // so the saved pictures show which photos went out and in what order.
  upload.mockReset().mockImplementation(async file => `/files/${await (file as Blob).text()}.jpg`)
})

/**
 * Each name is also the content of its file. The picker's answer is set for one call, so it must
 * come just before `add`.
 */
async function write(composer: TicketComposer, content: string, ...photos: string[]) {
  composer.write(content)
  vi.mocked(pickImages).mockResolvedValueOnce(photos.map(name => new File([name], name)))
  await composer.photos.add()
}

test('what could not be sent is there again, for its writer only, and goes out once', async () => {
  const composer = await TicketComposer.open(life, '42')
  await write(composer, '还是不行 ', 'a', 'bb', 'ccc', 'dddd')
  // One failed photo fails the whole send, and all four stay in the draft.
  upload.mockImplementation(async file => {
    const name = await (file as Blob).text()
    if (name === 'ccc') throw networkFailure()
    return `/files/${name}.jpg`
  })
  expect(await composer.send('回复已提交')).toBe(false)
  expect([popups.toast?.text, composer.photos.photos.length]).toEqual(['图片上传失败，请重试', 4])
  upload.mockClear().mockImplementation(async file => `/files/${await (file as Blob).text()}.jpg`)
  save.mockRejectedValueOnce(new ApiException('登录状态已失效，请重新登录', 403))
  expect(await composer.send('回复已提交')).toBe(false)
  const draftId = save.mock.lastCall?.[0].draftId
  // Two of the four photos kept their address from the first try, so only the other two go up now.
  expect(upload).toHaveBeenCalledTimes(2)
  // Index 1 is 'bb', which is why it is missing from the pictures saved at the end. The wait lets
  // the removal reach the photo store before the user changes.
  composer.photos.remove(1)
  await vi.waitFor(() => expect(waitingPhotos.items).toHaveLength(3))

  await session.logout()
  await signIn('wang')
  expect((await TicketComposer.open(life, '42')).isEmpty).toBe(true)
  await session.logout()
  await signIn('li')
  // Same user, other ticket: a draft belongs to both together.
  expect((await TicketComposer.open(life, '0')).isEmpty).toBe(true)

  const again = await TicketComposer.open(life, '42')
  expect([again.content, again.photos.photos.length]).toEqual(['还是不行 ', 3])
  save.mockClear()
  // The second call finds the first one under way and gives false, so there is a single save.
  expect(await Promise.all([again.send('回复已提交'), again.send('回复已提交')])).toEqual([true, false])
  const pictures = ['a', 'ccc', 'dddd'].map(name => `/files/${name}.jpg`)
  // The text is trimmed only for sending; the draft keeps its last space. The draft id is that of
  // the refused attempt, even after the draft was opened anew.
  expect(save.mock.calls).toEqual([[{ pid: '42', content: '还是不行', pictures, draftId }]])
  await vi.waitFor(() => expect(waitingPhotos.items).toEqual([]))
  expect((await TicketComposer.open(life, '42')).isEmpty).toBe(true)
})

test('what was handed over goes out though its page was left, and a failure is told wherever he is', async () => {
  const page = new PageLife()
  const left = await TicketComposer.open(page, '43')
  await write(left, '附上截图', 'a')
  let goUp = (_: string) => {}
  // The upload hangs until `goUp` is called, so the page can end in the middle of it.
  upload.mockReturnValueOnce(new Promise(resolve => (goUp = resolve)))
  save.mockRejectedValueOnce(new ApiException('内容含有违规信息', 500))
  const sending = left.send('回复已提交')
  await vi.waitFor(() => expect(upload).toHaveBeenCalled())
  page.end()
  const again = await TicketComposer.open(life, '43')
  // The reopened composer shows the send that is still running, not an idle copy that could be
  // sent a second time.
  expect([again.content, again.draft.sendingText]).toEqual(['附上截图', '图片上传中 0/1'])
  goUp('/files/a.jpg')
  expect(await sending).toBe(false)
  expect(popups.toast?.text).toBe('回复未能提交：内容含有违规信息')

  const kept = await TicketComposer.open(life, '43')
  expect([kept.content, kept.photos.photos.length]).toEqual(['附上截图', 1])
  expect(await kept.send('回复已提交')).toBe(true)
  // Still one upload in all: the save had failed after it, and the photo kept its address.
  expect([popups.toast?.text, upload.mock.calls.length]).toEqual(['回复已提交', 1])
})

test('what one user has written is not sent in the name of the next, and waits for him', async () => {
  const left = await TicketComposer.open(life, '44')
  await write(left, '附上截图', 'a')
  let goUp = (_: string) => {}
  upload.mockReturnValueOnce(new Promise(resolve => (goUp = resolve)))
  const sending = left.send('回复已提交')
  await vi.waitFor(() => expect(upload).toHaveBeenCalled())
  await session.logout()
  await signIn('wang')
  // Clears any earlier toast, so that the check below sees only what the stopped send would show.
  popups.hideToast()
  goUp('/files/a.jpg')
  // The upload ends under another user, so the send gives up without a word to him, and the text
  // waits for its writer.
  expect([await sending, popups.toast]).toEqual([false, undefined])
  expect(save).not.toHaveBeenCalled()
  await session.logout()
  await signIn('li')
  expect((await TicketComposer.open(life, '44')).content).toBe('附上截图')
})
