/*
 * Plays one phone through two accounts: "li" keeps markers, a photo and a track and backs them up,
 * then "li again" signs in and takes them over. The expectations cover what must survive (titles,
 * photo bytes, track points) and what must be dropped (server ids, versions, addresses and sync
 * notes). Steps depend on their order, since the stores work for the owner whom handRecordsTo
 * named last.
 */
import { bytesOf } from '../../media/uploads/bytes.testing'
import 'fake-indexeddb/auto'
import { beforeAll, expect, test } from 'vitest'
import { referenceTo } from '../../media/picture'
import { addPhoto, fileOfPhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { readMapObject } from '../../objects/mapObject'
import { mapObjects } from '../../objects/mapObjectStore'
import { listTracks, loadTrackPoints } from '../../objects/tracks/trackStore'
import { ensureDefaultFolders, mapFolders } from '../../store/folderStore'
import { openPreferences } from '../../store/preferences'
import { handRecordsTo, recordOwner } from '../../store/recordOwner'
import { memoryStorage } from '../../store/storage'
import { writeRecords } from '../../store/writeRecords'
import { putNote, syncNotes } from '../../sync/syncNotes'
import { aTrack, keepTrack } from '../../tracks/sampleTracks'
import { takeOver } from './takeOver'

beforeAll(() => openPreferences(memoryStorage()))

const marker = (id: string, title: string) => ({ ...readMapObject({ id })!, title })
const address = '/files/rock.jpg'
/** As after a backup. */
const backUp = async () => {
  const photo = waitingPhotos.get('photo')!
  // The address in sent.as is what takeOver later uses to find the photo behind an attachment.
  await waitingPhotos.put({ ...photo, address, sent: { as: address, at: 1 } })
  // Only the rock refers to the photo, and by its server address, so the test can see it turned
  // back into a local reference.
  for (const each of mapObjects.items)
    await mapObjects.put({
      ...each,
      attachments: each.id === 'rock' ? [address] : [],
      remoteId: '7',
      syncMeta: { ...each.syncMeta, syncState: 'synced', baseVersion: 3 },
    })
}

test('what is taken over from another account is all there, and unknown to the server', async () => {
  handRecordsTo('li')
  await ensureDefaultFolders()
  await mapObjects.add(marker('rock', '蚝石'), write => {
    addPhoto(write, bytesOf('rock'), { id: 'photo', kind: 'map_object', recordId: 'rock' })
  })
  await mapObjects.add(marker('pier', '旧码头'))
  const track = aTrack()
  await keepTrack(track)
  await backUp()
  // Gives the former owner a note, so that the empty list at the end proves it was left behind.
  await writeRecords(write => putNote(write, 'cursor', '12'))
  // Has to be read before the next handRecordsTo, after which recordOwner() names the new account.
  const former = recordOwner()

  handRecordsTo('li again')
  await ensureDefaultFolders()
  await mapObjects.add(marker('pier', '新码头'))
  await takeOver(former)
  // Both accounts have a marker with the id "pier". The one changed later stays, here 新码头 of the
  // new account, and 旧码头 gives way.
  await expect.poll(() => mapObjects.live.map(({ title }) => title).sort()).toEqual(['新码头', '蚝石'])
  const { remoteId, syncMeta, attachments } = mapObjects.get('rock')!
  expect([remoteId, syncMeta.syncState, syncMeta.baseVersion]).toEqual([undefined, 'pending', undefined])
  expect(await (await fileOfPhoto('photo'))!.text()).toBe('rock')
  await waitingPhotos.load()
  const { sent, address: kept } = waitingPhotos.get('photo')!
  // The address goes with the account that has vanished.
  expect([attachments, sent, kept]).toEqual([[referenceTo('photo')], undefined, undefined])
  await expect.poll(() => listTracks().map(({ id }) => id)).toEqual([track.session.id])
  expect(await loadTrackPoints(track.session.id)).toEqual(track.points)
  await Promise.all([syncNotes.load(), mapFolders.load()])
  // Default folders were made for both owners, yet three remain: the two sets are not added up.
  expect([syncNotes.items, mapFolders.items.length]).toEqual([[], 3])
})
