/*
 * Plays restores from start to end: a server fills a data folder, writes a backup, and then its
 * people withdraw, delete or lose things that the backup still has. The server is closed, its
 * folder copied, the backup put into the copy, and a new server started there and asked what it
 * shows. That order matters, as a start after putBack is what repeats the later withdrawals from
 * the replaced files. The servers share one temporary folder and one clock.
 */
import { cpSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, expect, test } from 'vitest'
import { convertCoordinates, wgs84 } from '../src/base/coordinates'
import { putBack } from './commands/putBack'
import { runClubCommand } from './commands/runClubCommand'
import { replacedFiles } from './database'
import { removeReview } from './reviews/removeReview'
import { Caller, startTestServer } from './server.testing'

const folder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(folder, { recursive: true }))

/**
 * Each reading moves this clock on by a millisecond, for whichever server asks. So no two events
 * share a time, and a restored server is later than the one it replaces, which the comparisons by
 * created_at and by edit time rely on.
 */
let time = Date.now()
const start = (name: string) =>
  startTestServer({ dataFolder: join(folder, name), sampleWorld: false, now: () => ++time })
type Server = Awaited<ReturnType<typeof start>>

const joined = ({ users }: Server, phone: string) => users.arrive('phone', phone).user.id
const signIn = (server: Server, id: number) => new Caller(server, server.users.startSession(id))

/**
 * The width alone tells pictures apart: catches use 3, the marker's photo 4 and the review's 5.
 */
const photo = (side: number) => new Uint8Array(createCanvas(side, 2).toBuffer('image/jpeg'))
/**
 * Catches are sent in GCJ-02, the shifted coordinates of Chinese maps, so the WGS 84 point is
 * converted once here.
 */
const { lat, lng: lon } = convertCoordinates(wgs84(26.05, 119.35), 'gcj02')

/**
 * The content also serves as upload id and draft id, so idOf can find the catch by its name later.
 * What comes back leaves out the extra fields, so it can be posted again as the same draft.
 */
async function publish(phone: Caller, content: string, more: object = {}) {
  const fishList = [await phone.upload(photo(3), { uploadId: content })]
  const told = {
    fishId: '301',
    lat,
    lon,
    content,
    fishList,
    addressOpen: 1,
    shareFriends: 1,
    draftId: content,
  }
  // A refused save has to fail here, or a catch that never existed would later pass for one that
  // stayed hidden.
  expect((await phone.post('/v1/catch/save', { ...told, ...more })).code).toBe(100)
  return told
}

test('what people have taken back since a backup stays so when it is put back', async () => {
  const monday = await start('monday')
  const chen = joined(monday, '13900000001')
  const son = joined(monday, '13900000002')
  const phone = signIn(monday, chen)
  // The first three are each withdrawn in another way after the backup; 'kept' shows that the
  // restore does not simply hide everything.
  for (const name of ['hidden', 'private', 'deleted', 'kept']) await publish(phone, name)
  await publish(signIn(monday, son), 'son')
  const rude = await phone.upload(photo(5), { uploadId: 'rude' })
  const told = { placeId: 1, userId: chen, rating: 1, content: 'rude', pictures: [rude] }
  const review = monday.reviews.add(told)
  const backup = join(folder, 'monday.db')
  // What is above this line is in the backup; what follows is known only to the data that will be
  // replaced.
  monday.database.backUp(backup)

  const idOf = (name: string, userId = chen) => monday.catches.idOfDraft(monday.users.find(userId)!, name)!
  const ids = Object.fromEntries(['hidden', 'private', 'deleted', 'kept'].map(name => [name, idOf(name)]))
  const sonsCatch = idOf('son', son)
  // The edits field names the changed part and its time. After the restore, a catch whose edits
  // differ from the backup's is merged again, so without a new time the change would be lost.
  const edit = async (name: string, part: string, more: object) =>
    publish(phone, name, { id: ids[name], edits: JSON.stringify({ [part]: ++time }), ...more })
  // Made and deleted after the backup, which therefore knows neither the catch nor its end. Only
  // the copied gone_catch_drafts can turn this draft away when it is sent again.
  const late = await publish(phone, 'late')
  await phone.get('/v1/catch/delete', { catchId: idOf('late') })
  await edit('hidden', 'showLocation', { addressOpen: 0 })
  await edit('private', 'isShared', { shareFriends: 0 })
  await phone.get('/v1/catch/delete', { catchId: ids.deleted! })
  monday.users.remove(son)
  removeReview(monday, review)
  // No catch names this photo yet, and the backup lacks it, so it has to be brought over from the
  // replaced data.
  const marked = await phone.upload(photo(4), { uploadId: 'of a marker' })
  await monday.close()

  // This process still holds the files that it has closed.
  cpSync(join(folder, 'monday'), join(folder, 'wednesday'), { recursive: true })
  // The first time it was the wrong one.
  for (const each of [backup, backup]) putBack(each, join(folder, 'wednesday'))
  // Two replaced files lie beside the database by now: the later data, and the unused copy from
  // the first putBack, which has nothing to tell.
  const wednesday = await start('wednesday')
  // Asks as a guest, since an owner may still see what is closed to others.
  const seen = async (id: number) => (await wednesday.guest.get('/v1/catch/getCatchDetail', { id })).data
  expect((await seen(ids.kept!)).lat).toBeDefined()
  expect((await seen(ids.hidden!)).lat).toBeUndefined()
  for (const id of [ids.private!, ids.deleted!, sonsCatch]) expect(await seen(id)).toBeFalsy()
  // Private is not deleted: its owner still finds it.
  expect(wednesday.catches.find(ids.private, wednesday.users.find(chen))).toBeDefined()
  expect(wednesday.users.find(son)).toBeUndefined()
  expect(wednesday.reviews.has(review)).toBe(false)
  expect(wednesday.pictures.has(rude)).toBe(false)
  expect((await signIn(wednesday, chen).post('/v1/catch/save', late)).msg).toBe('渔获已删除')
  // The phone has thrown its own copy away when the photo was up.
  expect(await wednesday.pictures.read(marked.replace('/files/', ''))).toBeDefined()
  await wednesday.close()
})

test('a restore gives nobody what was taken from him since, and leaves what he has got before the backup', async () => {
  const running = await start('rights')
  const { database, users, tickets, anglers, catches } = running
  // The numbers run from 13900000011 to 13900000014, in the order of the names.
  const [li, wang, zhao, chen] = [1, 2, 3, 4].map(i => joined(running, `1390000001${i}`))
  const phone = signIn(running, li!)
  const stolen = signIn(running, zhao!)
  await publish(phone, 'boast')
  const boast = catches.idOfDraft(users.find(li!)!, 'boast')!
  const backUp = (name: string) => {
    database.backUp(join(folder, name))
    return join(folder, name)
  }
  // Monday's backup will have li as admin, li and chen as staff, and wang with a right that was
  // already given and taken away again.
  users.makeAdmin(li!, true)
  tickets.employ(li!)
  tickets.employ(chen!)
  users.makeAdmin(wang!, true)
  users.makeAdmin(wang!, false)
  const monday = backUp('rights of monday.db')
  // Tuesday's differs in one thing: wang is an admin once more.
  users.makeAdmin(wang!, true)
  const tuesday = backUp('rights of tuesday.db')
  users.makeAdmin(li!, false)
  // The reply carries the new place's id as its second word, which the next command needs.
  const shop = runClubCommand(database, running, 'place add shop 26.05,119.35 老张渔具'.split(' '))
  runClubCommand(database, running, ['place', shop.split(' ')[1]!, 'phone', '0591-5550000'])
  for (const id of [li!, chen!]) tickets.dismiss(id)
  // chen is dismissed and employed again, so repeating the dismissal without what followed would
  // wrongly leave the shop without staff.
  tickets.employ(chen!)
  users.endSession(phone.token)
  users.signOut(zhao!)
  anglers.silence(zhao!, 'banned', chen)
  catches.withhold(boast, '广告', chen)
  // A right given after both backups does not come back with either, so chen is missing from both
  // lists of admins below.
  users.makeAdmin(chen!, true)
  await running.close()

  const admins = []
  let place = 'rights'
  for (const backup of [monday, tuesday]) {
    // This process still holds the files that it has closed.
    cpSync(join(folder, place), join(folder, `${place} again`), { recursive: true })
    // The second round copies the first round's result, so tuesday's backup meets the original
    // data and a server restored from monday, side by side.
    place += ' again'
    putBack(backup, join(folder, place))
    const again = await start(place)
    admins.push(again.database.all<{ id: number }>('SELECT id FROM users WHERE admin').map(({ id }) => id))
    expect(again.places.all()).toMatchObject([{ name: '老张渔具', about: { tel: '0591-5550000' } }])
    expect(again.tickets.staff()).toEqual([chen])
    expect(again.users.ofToken(phone.token)).toBeUndefined()
    expect([again.users.ofToken(stolen.token), again.users.isSignedOut(stolen.token)]).toEqual([
      undefined,
      true,
    ])
    expect(again.anglers.silencing(zhao!)).toEqual({ word: 'banned', adminId: chen })
    expect(again.catches.withheld(2)).toMatchObject([{ id: boast, reason: '广告', adminId: chen }])
    await again.close()
  }
  // With monday's backup li loses the right again and wang had none at the time. With tuesday's
  // wang keeps it, although the database restored from monday, where he lacks it, is among the
  // replaced ones.
  expect(admins).toEqual([[], [wang]])

  // Whatever the operator has taken back by now, an older file still says otherwise.
  const last = await start(place)
  // Both measures are lifted in the newest data alone, so the last word has to win over the older
  // files that still hold them.
  last.anglers.endSilence(zhao!)
  last.catches.show(boast)
  await last.close()
  cpSync(join(folder, place), join(folder, 'rights at last'), { recursive: true })
  place = 'rights at last'
  putBack(monday, join(folder, place))
  const again = await start(place)
  expect(again.anglers.silenceOf(zhao!)).toBeUndefined()
  expect(again.catches.find(boast)).toBeDefined()
  await again.close()
  // One file from each of the three times a backup was put back, as copying a folder takes along
  // those from before.
  expect(replacedFiles(join(folder, place))).toHaveLength(3)
})

test('a server starts from a backup also beside a damaged database', async () => {
  const before = await start('damaged')
  const chen = joined(before, '13900000001')
  const backup = join(folder, 'good.db')
  before.database.backUp(backup)
  await before.close()
  // One is 18 bytes, shorter than the header of an SQLite file; the other is long enough for
  // several pages but has no valid header.
  for (const damage of [Buffer.from('no database at all'), Buffer.alloc(50_000, 7)]) {
    const place = join(folder, `damaged ${damage.length}`)
    mkdirSync(place)
    writeFileSync(join(place, 'ostrelle.db'), damage)
    putBack(backup, place)
    const again = await start(`damaged ${damage.length}`)
    // The start has to get through although nothing can be read from the replaced file.
    expect(again.users.find(chen)).toBeDefined()
    await again.close()
  }
})
