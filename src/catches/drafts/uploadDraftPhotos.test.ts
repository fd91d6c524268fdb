/*
 * Sends the photos of two drafts through the real upload service, with the server's and the
 * storage's calls mocked, and compares what each of them was told. The drafts go into the store
 * together with their photos before the service starts, and it is stopped once both photos have an
 * address.
 */
import { bytesOf } from '../../media/uploads/bytes.testing'
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { addPhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { apiRequest } from '../../net/api'
import { sendFiles } from '../../net/sendFiles'
import { openPreferences } from '../../store/preferences'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { writeRecords } from '../../store/writeRecords'
import { type CatchDraft, newDraft, versionOf } from './catchDraft'
import { catchDrafts } from './catchDrafts'
import { uploadDraftPhotos } from './uploadDraftPhotos'

vi.mock('../../net/api', () => ({ apiRequest: vi.fn(), apiGet: vi.fn() }))
vi.mock('../../net/sendFiles', () => ({ sendFiles: vi.fn() }))

test('a photo tells the storage what it told the server, and never a place', async () => {
  vi.stubGlobal('fetch', async () => new Response())
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  await session.saveLoginResult({ token: 'li', id: 'li' })
  const data = { uploadUrl: '/storage/a', imageUrl: '/files/a.jpg' }
  vi.mocked(apiRequest).mockResolvedValue({ code: 100, data })
  vi.mocked(sendFiles).mockResolvedValue({ status: 200, body: {} })

  const position = gcj02(24.5, 118.1)
  const fish = { fishId: '101', fishName: '鲫鱼', fishImage: '' }
  // Both have a place and even show it, so a place would turn up if uploads told any. They differ
  // only in the fish.
  const drafts: CatchDraft[] = [
    newDraft({ fishTime: 7000, place: { position }, showLocation: true }),
    newDraft({ fishTime: 7000, place: { position }, showLocation: true, fish }),
  ].map(draft => ({ ...draft, handedOver: versionOf(draft) }))
  await writeRecords(write => {
    for (const draft of drafts) {
      write.put(catchDrafts, { ...draft, photos: [`local://${draft.id}`] })
      addPhoto(write, bytesOf('photo'), { id: draft.id, kind: 'catch', recordId: draft.id })
    }
  })
  const life = new AbortController()
  uploadDraftPhotos(life.signal).catch(() => undefined)
  // This would also hold for an empty list, so the photos must be stored before.
  const areUp = () => waitingPhotos.items.every(({ address }) => address !== undefined)
  await vi.waitFor(() => expect(areUp()).toBe(true), 10_000)
  life.abort()

  // Leaves out the two fields that serve the upload itself. What remains is said about the photo.
  const asked = vi.mocked(apiRequest).mock.calls.map(([, fields]) => {
    const { path, uploadId, ...about } = fields as Record<string, string>
    return about
  })
  // Without a known fish the server hears the time, as text. With one it hears nothing. Any
  // further field, such as a position, would fail the comparison.
  expect(asked).toEqual([{ fishTime: '7000' }, {}])
  const noted = vi.mocked(sendFiles).mock.calls.map(([, { headers }]) => headers)
  // The headers must repeat the same fields in lower case: `fishTime` becomes
  // `x-oss-meta-fishtime` with 7000, and the second photo has only its content type.
  expect(noted).toEqual(
    asked.map(about => ({
      'Content-Type': 'image/jpeg',
      ...Object.fromEntries(
        Object.entries(about).map(([name, value]) => [`x-oss-meta-${name.toLowerCase()}`, value]),
      ),
    })),
  )
})
