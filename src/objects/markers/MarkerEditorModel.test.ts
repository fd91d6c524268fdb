/*
 * Tests the marker form from opening to saving, with the real stores on an in-memory database and
 * with address search, usage log and the discard question replaced. open() builds a model as the
 * page would, and its saved() gives the marker that the form closes with. Changes made directly
 * through mapObjects while a form is open stand for another phone. Opening a form again from a
 * kept draft stands for a new start of the app.
 */
import { bytesOf } from '../../media/uploads/bytes.testing'
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { runInAction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { convertCoordinates, gcj02 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { askToDiscard } from '../../common/popups/dialogs'
import { popups } from '../../common/popups/toast'
import { addressAt } from '../../location/placeAddress'
import { readAddressAnswer } from '../../location/placeNames'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { haversineMeters } from '../../shared/distance'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { MarkerEditorModel } from './MarkerEditorModel'
import { markerDrafts } from './markerDrafts'
import { positionOf } from './markerFeature'
import { markerKindOf } from './markerKind'
import { withKind } from './markerStyle'
import { knownMarker, newMarker, openMarkerForm } from './openMarkerEditor'

// Vitest moves these calls above the imports, so the model already gets the replacements when it
// loads.
vi.mock('../../location/placeAddress', () => ({ addressAt: vi.fn() }))
vi.mock('../../net/usageLog')
vi.mock('../../common/popups/dialogs', () => ({ askToDiscard: vi.fn() }))

const pressed = gcj02(24.4581, 118.0742)
const rock = { id: 'p1', file: new File(['rock'], 'a.jpg'), bytes: bytesOf('rock'), takenAt: new Date(0) }

beforeEach(async () => {
  globalThis.indexedDB = new IDBFactory()
  await openPreferences(memoryStorage())
  vi.mocked(addressAt).mockResolvedValue(undefined)
})

// The modules live on through the whole file, so drafts left by one test would otherwise show up
// in the next.
afterEach(() => Promise.all(markerDrafts.items.map(async left => (await openMarkerForm(left)).forget())))

/** The editor as a user has it; `saved` gives what it closes with. */
async function open(subject: Parameters<typeof openMarkerForm>[0]) {
  const close = vi.fn()
  const model = new MarkerEditorModel(new PageLife(close), await openMarkerForm(subject))
  // Gives undefined when saving failed, because the page was then never closed.
  const saved = async () => {
    await model.save()
    return close.mock.calls[0]?.[0] as MapObject
  }
  return { model, saved, close }
}

const openNew = () => open(newMarker(pressed))
const openKnown = (marker: MapObject) => open(knownMarker(marker))

test('with nothing typed a marker is stored where the finger was, and stays there through ten edits', async () => {
  let marker = await (await openNew()).saved()
  expect(marker).toMatchObject({
    title: '钓点',
    folderId: 'folder_default_marker',
    geometry: { type: 'Point' },
    style: { markerPresetId: 'fishing_spot', minDisplayZoom: 3, maxDisplayZoom: 22, visibleOnMap: true },
  })
  // The search found nothing, so no empty address may be stored.
  expect(marker.style).not.toHaveProperty('address')
  // Turning coordinates back and forth at each edit would let the marker creep, which ten rounds
  // would show.
  for (let edit = 1; edit <= 10; edit++) {
    const { model, saved } = await openKnown(marker)
    model.change({ title: `第${edit}次` })
    marker = await saved()
  }
  expect(marker.title).toBe('第10次')
  // Stored in WGS-84 but pressed in GCJ-02, so it is turned back before measuring.
  const onMap = convertCoordinates(positionOf(marker), 'gcj02')
  expect(haversineMeters(onMap, pressed)).toBeLessThan(0.01)
})

test('an address that comes late is kept, and asked for again when there was none', async () => {
  const { saved } = await openNew()
  const found = readAddressAnswer({ city: '厦门市', address: '鹭江道' })
  // The form has already searched in vain when it opened; this answer is for the search that
  // follows saving.
  vi.mocked(addressAt).mockResolvedValue(found)
  const { id } = await saved()
  // Saving doesn't wait for that search, so the address turns up in the store a little later.
  await vi.waitFor(() =>
    expect(mapObjects.get(id)!.style).toMatchObject({ address: '鹭江道', city: '厦门市' }),
  )
})

test('an edit changes what was edited, and leaves what only other versions or phones know', async () => {
  const marker = await (await openNew()).saved()
  // Two keys that this form doesn't edit: a shell colour and one that it doesn't know at all.
  const style = { ...marker.style, markerShellColorHex: '#101010', ofTomorrow: [1] }
  const shown = (await mapObjects.change(marker.id, { style }))!
  const { model, saved } = await openKnown(shown)
  // Title and folder change elsewhere after the form was opened. The user touches the look alone,
  // so both must hold.
  await mapObjects.change(marker.id, { title: '另一台手机', folderId: 'elsewhere' })
  model.changeLook(withKind(model.draft.look, markerKindOf('camp')))
  // The form still shows the title it was opened with, although the store has a newer one.
  expect(model.title).toBe('钓点')
  expect(await saved()).toMatchObject({
    title: '另一台手机',
    folderId: 'elsewhere',
    style: { markerPresetId: 'camp', markerShellColorHex: '#101010', ofTomorrow: [1] },
  })
})

test('a marker stays in a folder that has yet to come from the cloud', async () => {
  const marker = await (await openNew()).saved()
  // No folder with this id exists here. Editing the description must not move the marker to the
  // default folder.
  const listed = (await mapObjects.change(marker.id, { folderId: 'yet to come' }))!
  const { model, saved } = await openKnown(listed)
  model.change({ description: '绳子断了' })
  expect(await saved()).toMatchObject({ description: '绳子断了', folderId: 'yet to come' })
})

test('a new name leaves the look that another phone has given the marker meanwhile', async () => {
  const marker = await (await openNew()).saved()
  const { model, saved } = await openKnown(marker)
  // The form still holds the old look when it saves, and must not send it along with the title.
  const style = { ...marker.style, markerPresetId: 'camp', maxDisplayZoom: 15 }
  await mapObjects.change(marker.id, { style })
  model.change({ title: '夜钓' })
  expect(await saved()).toMatchObject({ title: '夜钓', style })
})

test('a marker that another phone deletes while its form is open is kept as a new one', async () => {
  const { id, style } = await (await openNew()).saved()
  const attachments = ['https://a/1.jpg']
  const marker = (await mapObjects.change(id, { title: '老地方', attachments }))!
  const { model, saved } = await openKnown(marker)
  // The store refuses to change a deleted marker, so saving falls back to adding one.
  await mapObjects.delete(id)
  model.change({ description: '带灯' })
  // Looked up by the id that saving returns, since the new marker doesn't have the old id.
  const kept = mapObjects.findLive((await saved()).id)
  expect(kept).toMatchObject({ title: '老地方', description: '带灯', attachments, style })
})

test('photos and colours that another phone changes while the form is open stay as it made them', async () => {
  const { id, style } = await (await openNew()).saved()
  const marker = (await mapObjects.change(id, { attachments: ['https://a/1.jpg', 'https://a/2.jpg'] }))!
  const { model, saved } = await openKnown(marker)
  await mapObjects.change(id, {
    attachments: ['https://a/2.jpg', 'https://a/3.jpg'],
    style: { ...style, markerShellColorHex: '#101010' },
  })
  // Takes off 2.jpg here, while the other phone has taken off 1.jpg and added 3.jpg. With both
  // applied, 3.jpg alone is left.
  model.photos.remove(1)
  model.changeLook({ ...model.draft.look, scale: 2 })
  expect(await saved()).toMatchObject({
    attachments: ['https://a/3.jpg'],
    style: { markerShellColorHex: '#101010', markerScale: 2 },
  })
})

test('a new marker takes the name of its kind until it gets one of its own', async () => {
  const { model } = await openNew()
  const choose = (key: string) => {
    model.changeLook(withKind(model.draft.look, markerKindOf(key)))
    return model.title
  }
  // Typed by hand, but the same as the kind's name, so it still counts as automatic and gives way
  // to the next kind's.
  model.change({ title: '钓点' })
  expect(choose('tag3')).toBe('餐馆')
  model.change({ title: '老地方' })
  expect(choose('camp')).toBe('老地方')
})

test('a marker that cannot be stored is named, and what was typed stays', async () => {
  const { model, saved } = await openNew()
  model.change({ title: '夜钓', description: '带灯' })
  // Makes each database transaction fail, as on a full disk.
  const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(() => {
    throw new Error('the disk is full')
  })
  expect(await saved()).toBeUndefined()
  expect(popups.toast?.text).toBe('标记保存失败，请稍后重试')
  expect(model.draft).toMatchObject({ title: '夜钓', description: '带灯' })
  transaction.mockRestore()
  // The same form saves once the database works again, so the failure has cost nothing that was
  // typed.
  expect(await saved()).toMatchObject({ title: '夜钓', description: '带灯' })
})

test('a new marker is kept with its photo for the next start, until the user has saved it or given it up', async () => {
  const { model } = await openNew()
  model.change({ title: '夜钓', description: '带灯' })
  model.changeLook({ ...model.draft.look, scale: 2 })
  runInAction(() => model.photos.photos.push(rock, { ...rock, id: 'p2' }))
  // Takes p2 off again, so the draft must list p1 alone.
  model.photos.remove(1)
  // The draft is written in the background, so the test waits for it before it opens the form
  // again.
  await vi.waitFor(() => expect(markerDrafts.items[0]?.photos).toEqual(['local://p1']))
  const marker = await (await open(markerDrafts.items[0]!)).saved()
  expect(marker).toMatchObject({
    title: '夜钓',
    description: '带灯',
    style: { markerScale: 2 },
    attachments: ['local://p1'],
  })
  expect(markerDrafts.items).toEqual([])
  // The photo has passed from the draft to the marker and still waits to go up.
  expect(waitingPhotos.items).toMatchObject([{ id: 'p1', kind: 'map_object', recordId: marker.id }])

  const other = await openNew()
  runInAction(() => other.model.photos.photos.push({ ...rock, id: 'p3' }))
  // Two wait now: p1 of the saved marker and p3 of this draft.
  await vi.waitFor(() => expect(waitingPhotos.items).toHaveLength(2))
  // The replaced question gives no yes, so the form stays open and the draft is kept.
  await other.model.leave()
  expect([other.close.mock.calls.length, markerDrafts.items.length]).toEqual([0, 1])
  vi.mocked(askToDiscard).mockResolvedValueOnce(true)
  await other.model.leave()
  expect(other.close).toHaveBeenCalled()
  // After a yes the draft goes with its photo p3, while p1 stays because it belongs to a saved
  // marker.
  await vi.waitFor(() => expect([markerDrafts.items.length, waitingPhotos.items.length]).toEqual([0, 1]))
})

test('edits that the system has ended go on from the marker as it was, and leave what another phone changes', async () => {
  const { id } = await (await openNew()).saved()
  const marker = (await mapObjects.change(id, { title: '蚝石', attachments: ['https://a/1.jpg'] }))!
  const { model } = await openKnown(marker)
  model.change({ description: '三点前必须上岸' })
  runInAction(() => model.photos.photos.push(rock))
  // The photo that was there and the new one. The first form is then left without saving, as when
  // the system ends the app.
  await vi.waitFor(() => expect(markerDrafts.get(id)?.photos).toHaveLength(2))
  // The other phone renames the marker and takes off its photo after the draft was written.
  await mapObjects.change(id, { title: '大蚝石', attachments: [] })
  const begun = mapObjects.findLive(id)!
  // The draft adds the description and p1. The title and the missing 1.jpg come from the other
  // phone, as the user changed neither.
  expect(await (await openKnown(begun)).saved()).toMatchObject({
    id,
    title: '大蚝石',
    description: '三点前必须上岸',
    attachments: ['local://p1'],
  })
  expect(markerDrafts.items).toEqual([])
})

test('photos are stored with the marker, and go from the phone when they are taken off it', async () => {
  const { model, saved } = await openNew()
  // The photo takes 50 ms to arrive, and saving starts before that; it has to wait or the photo
  // would be missing.
  void model.photos.adding.run(async () => {
    await new Promise(made => setTimeout(made, 50))
    runInAction(() => model.photos.photos.push(rock))
  })
  const marker = await saved()
  expect(marker.attachments).toEqual(['local://p1'])
  expect(waitingPhotos.items).toMatchObject([{ id: 'p1', recordId: marker.id }])

  const again = await openKnown(marker)
  again.model.photos.remove(0)
  expect((await again.saved()).attachments).toEqual([])
  // It had not gone up yet, and with no marker using it there is nothing left to send.
  expect(waitingPhotos.items).toEqual([])
})
