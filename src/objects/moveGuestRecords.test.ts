/*
 * Checks that records made while nobody is signed in move to the account that signs in next, with
 * their photos, folders and track points, and that other records stay where they are. The tests
 * switch owners with handRecordsTo and beGuest, add records in between, run moveGuestRecords and
 * then look at what each account sees. They run on a fake IndexedDB and share the stores, so each
 * test uses account names of its own.
 */
import { bytesOf } from '../media/uploads/bytes.testing'
import 'fake-indexeddb/auto'
import { beforeAll, expect, test, vi } from 'vitest'
import { record, text } from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { popups } from '../common/popups/toast'
import { addPhoto, fileOfPhoto, waitingPhotos } from '../media/uploads/waitingPhotos'
import { createFolder, mapFolders } from '../store/folderStore'
import { openPreferences } from '../store/preferences'
import { RecordList } from '../store/RecordList'
import { beGuest, handOvers, handRecordsTo } from '../store/recordOwner'
import { memoryStorage } from '../store/storage'
import { aTrack, keepTrack } from '../tracks/sampleTracks'
import { readMapObject } from './mapObject'
import { mapObjects } from './mapObjectStore'
import { moveGuestRecords } from './moveGuestRecords'
import { listTracks, loadTrackPoints, trackSessions } from './tracks/trackStore'

beforeAll(() => openPreferences(memoryStorage()))

/**
 * The photo is written together with its object and tied to it by recordId. Its bytes are the
 * object's id, so a test can tell whose file it reads.
 */
const add = (id: string) => {
  const { syncMeta: _, ...blank } = readMapObject({ id })!
  return mapObjects.add(blank, write => {
    addPhoto(write, bytesOf(id), { id: `photo of ${id}`, kind: 'map_object', recordId: id })
  })
}
const ids = () => mapObjects.live.map(({ id }) => id)

test('what is made while nobody is signed in goes with whoever signs in next, and nothing else does', async () => {
  handRecordsTo('li')
  await add('of li')
  beGuest()
  await add('made while li was away')
  // The same account comes back, so there is nothing to hand over, and what was made in between
  // stays with li.
  handRecordsTo('li')
  expect(handOvers()).toEqual([])

  // Without signedOut, li's records stay in view, so the guest can still read and edit 'of li'.
  beGuest()
  // It seems to have been made now, as a clock was ahead, but the server knows whose it is.
  const { syncMeta, ...known } = mapObjects.get('of li')!
  // Either the synced state or the base version is enough for isMadeIn to leave the record with
  // li.
  const inCloud = { ...syncMeta, syncState: 'synced', baseVersion: 1 } as const
  await mapObjects.put({ ...known, id: 'in the cloud', createdAt: uniqueMilliseconds(), syncMeta: inCloud })
  await add('of a guest')
  await mapObjects.change('of li', { title: 'edited by a guest' })
  const folder = await createFolder('石头')
  const track = aTrack({ createdAt: uniqueMilliseconds() })
  await keepTrack(track)
  handRecordsTo('wang')
  await moveGuestRecords()
  // The three are the map object, the folder and the track; the photo moves along uncounted. The
  // toast is not awaited by the move, hence the waiting here.
  await vi.waitFor(() => expect(popups.toast?.text).toBe('未登录时保存的3项内容，现在归这个账号'))
  await Promise.all([mapObjects, mapFolders, trackSessions, waitingPhotos].map(list => list.load()))
  expect([ids(), mapFolders.items, listTracks()]).toEqual([['of a guest'], [folder], [track.session]])
  // Points lie in a list apart from their session and must follow it by id.
  expect(await loadTrackPoints(track.session.id)).toEqual(track.points)
  expect(waitingPhotos.items.map(({ recordId }) => recordId)).toEqual(['of a guest'])
  expect(await (await fileOfPhoto('photo of of a guest'))!.text()).toBe('of a guest')

  handRecordsTo('li')
  expect(ids()).toEqual(['of li', 'made while li was away', 'in the cloud'])
  expect(mapObjects.get('of li')!.title).toBe('edited by a guest')
  // Two photos, as 'in the cloud' was put without one.
  expect([listTracks(), waitingPhotos.items.length]).toEqual([[], 2])
})

// Three handovers pile up before this call to moveGuestRecords, and each guest record must still
// reach the account that followed it.
test('each gets what he made before he signed in, however quickly accounts change', async () => {
  const people = ['chen', 'zhao', 'sun']
  for (const name of people) {
    beGuest()
    await add(`of ${name}, a guest yet`)
    handRecordsTo(name)
    await add(`of ${name}`)
  }
  await moveGuestRecords()
  for (const name of people) {
    handRecordsTo(name)
    await expect.poll(() => ids().sort()).toEqual([`of ${name}`, `of ${name}, a guest yet`])
  }
})

test('whoever signs out finds all again, and a guest neither sees it nor mixes with it', async () => {
  // A list that is no map object, to show that forms move as well.
  const forms = new RecordList('forms', { read: record({ id: text }) })
  const seen = async () => {
    await Promise.all([forms.load(), mapObjects.load(), waitingPhotos.load()])
    return [ids().sort(), forms.items.map(({ id }) => id), waitingPhotos.items.length]
  }
  handRecordsTo('qian')
  await add('secret place')
  await forms.put({ id: 'of qian' })
  // With signedOut, qian's records vanish from the guest's view, unlike after a plain beGuest.
  beGuest({ signedOut: true })
  expect(await seen()).toEqual([[], [], 0])
  await add('of a guest')
  await forms.put({ id: 'new place' })
  handRecordsTo('wu')
  await moveGuestRecords()
  await expect.poll(seen).toEqual([['of a guest'], ['new place'], 1])
  handRecordsTo('qian')
  expect(await seen()).toEqual([['secret place'], ['of qian'], 1])
})
