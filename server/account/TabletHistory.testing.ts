/*
 * Plays a random story on the app's own stores and a server, and checks after each step that the
 * tablet shows what it should. The moves act on the app and note in a ledger (`things`, `forms`)
 * what ought to have come of it; `compare` then holds the app against that ledger. `last` and the
 * two login flags decide whose part of the ledger is in sight. The stores belong to the whole
 * process, so histories have to be played one after another, and each ends signed out to leave the
 * next an empty view.
 */
import { expect, vi } from 'vitest'
import { fetchBelongings } from '../../src/account/api'
import { offerTo } from '../../src/account/orphans/offerOrphans'
import { forgetAccount } from '../../src/account/removal/forgetAccount'
import { signOut } from '../../src/account/signOut'
import { wgs84 } from '../../src/base/coordinates'
import { listOf, record, text } from '../../src/base/readers'
import { popups } from '../../src/common/popups/toast'
import { currentLocation } from '../../src/location/currentLocation'
import { fixFromPhone } from '../../src/location/locationFix'
import { draftFields, FormDraft } from '../../src/media/FormDraft'
import { referenceTo, waitingPhotoOf } from '../../src/media/picture'
import { addPhoto, fileOfPhoto, waitingPhotos } from '../../src/media/uploads/waitingPhotos'
import { placedAt, usualFields } from '../../src/objects/mapObject'
import { mapObjects } from '../../src/objects/mapObjectStore'
import { moveGuestRecords } from '../../src/objects/moveGuestRecords'
import { cloudSync } from '../../src/objects/sync/cloudSync'
import { listTracks, loadTrackPoints, trackSessions } from '../../src/objects/tracks/trackStore'
import { noteLogins } from '../../src/store/formerLogins'
import { giveRecordsToUser } from '../../src/store/giveRecordsToUser'
import { openPreferences } from '../../src/store/preferences'
import { RecordList } from '../../src/store/RecordList'
import { keepSecretsIn, memorySecrets } from '../../src/store/secrets'
import { session } from '../../src/store/session'
import { memoryStorage } from '../../src/store/storage'
import { recording } from '../../src/tracks/recording/recording'
import { sampleFrom } from '../../src/tracks/recording/trackSample'
import type { ServerParts } from '../api'
import { type Backup, backupOf, putBack } from '../sync/userBackup.testing'
import { Dice } from '../world/dice'

interface Person {
  name: string
  proof: 'phone' | 'wechat'
  /**
   * Stays the same through all his accounts: by it the server finds his account, or makes a new
   * one when the old one is gone.
   */
  value: string
  /** Of his present account. */
  id?: number
  /**
   * What the server held of him after one of his backups. It goes whenever his account goes, so
   * where there is a backup there is an id too.
   */
  backup?: Backup
}

/** Missing while it is a guest's, of whom nobody knows yet who he is. */
type Owner = Person | undefined

const reviews = new RecordList('review_drafts', {
  read: record({ ...draftFields, content: text, photos: listOf(text) }),
})
const openForm = (id: string) =>
  FormDraft.open(reviews, { id, content: '-', photos: [] }, { kind: 'review', most: 3, sources: {} })
type Form = Awaited<ReturnType<typeof openForm>>
/**
 * With only three ids, users and guests keep meeting in forms of the same id, where one text has
 * to win over another.
 */
const places = ['pier', 'rock', 'bridge']

/** Else a failure is told only after minutes. */
const soon = { timeout: 20_000 }

interface Parts {
  server: ServerParts
  photo: ArrayBuffer
  /** What the app has asked; the answer is always yes. */
  questions: string[]
}

let isStarted = false

/** The app's start, as far as it matters here. */
async function startTablet() {
  if (isStarted) return
  // Set before the first wait, so a second call returns at once, even if the first should still be
  // starting.
  isStarted = true
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage({ privacy_agreed: 'true', clientId: 'tablet' }))
  giveRecordsToUser()
  noteLogins()
  void recording.restoreTracks(new AbortController().signal)
}

/**
 * Three people share a tablet. They sign out, or their logins end; their accounts are removed here or elsewhere, or
 * lost by a server that is put back. A ledger knows whose everything is.
 */
export class TabletHistory {
  readonly story: string[] = []
  private readonly dice: Dice
  private readonly people: Person[]
  /**
   * Shared by names and positions, so that neither repeats: with seed 7 the first marker is
   * "marker 7-1", and a fix taken right after it lies at 24.402.
   */
  private count = 0
  /** Markers and tracks. */
  private things = new Map<string, Owner>()
  /**
   * By owner, then by form id, the words written last. The key undefined stands for the guest.
   */
  private forms = new Map<Owner, Map<string, string>>()
  /** Who was here last, and whose things a guest sees if the login has ended by itself. */
  private last: Owner
  /**
   * With `isSignedOut` this makes three states: signed in (true, false), login ended by itself
   * (false, false) and signed out (false, true). In the second, the things of `last` stay in sight
   * beside those a guest adds.
   */
  private isSignedIn = false
  private isSignedOut = true
  private open?: { form: Form; id: string }

  constructor(
    private readonly seed: number,
    private readonly parts: Parts,
  ) {
    this.dice = new Dice(seed)
    // With seed 7, li has the number 13000000007, wang has 13100000007, and zhao comes by WeChat
    // as "zhao 7". Seeds of up to four digits keep the numbers at eleven digits and give each
    // history people of its own.
    this.people = ['li', 'wang', 'zhao'].map((name, index) => ({
      name,
      proof: index < 2 ? 'phone' : 'wechat',
      value: index < 2 ? `13${index}0000${String(seed).padStart(4, '0')}` : `zhao ${seed}`,
    }))
  }

  private tell = (text: string) => void this.story.push(`${this.story.length}. ${text}`)
  private name = (word: string) => `${word} ${this.seed}-${++this.count}`

  async play() {
    await startTablet()
    await this.signIn(this.people[0]!)
    for (let step = 0; step < 40; step++) {
      await this.step()
      await this.compare()
    }
    // Wherever the steps have led, each person signs in once more: what was hidden from the others
    // has to come up again for him.
    for (const person of this.people) {
      if (this.isSignedIn) await this.signOut()
      await this.signIn(person)
      await this.compare()
    }
    // A running track or a login left over would show in the next history, whose ledger starts
    // empty.
    await this.endTrack()
    await this.signOut()
  }

  private async step() {
    const { dice } = this
    const things = [this.addMarker, this.addMarker, this.editMarker, this.deleteMarker]
    const forms = [this.write, this.write, this.write]
    const tracks = [this.startTrack, this.addPoint, this.endTrack]
    const elsewhere = [this.removeElsewhere, this.putServerBack]
    const ends = [this.signOut, this.signOut, this.beSignedOut, this.expire, this.expire]
    // Repeated entries give weight: 8 of 20 need somebody who is signed in, and without one 4 of
    // 16 are a sign-in.
    const logins = this.isSignedIn
      ? [...ends, this.removeHere, this.backUp, this.backUp]
      : Array<() => Promise<unknown>>(4).fill(() => this.signIn(dice.pick(this.people)))
    // The methods were taken off the instance unbound, so `this` has to be given back to them.
    await dice.pick([...things, ...forms, ...tracks, ...elsewhere, ...logins]).call(this)
  }

  private get owner(): Owner {
    return this.isSignedIn ? this.last : undefined
  }

  private async signIn(person: Person) {
    const { users } = this.parts.server
    const { user, isNew } = users.arrive(person.proof, person.value)
    this.tell(`${person.name} signs in${isNew ? ' for the first time' : ''}`)
    // Noted before the login, as that may end the track, and then its id could no longer be read
    // here.
    const running = recording.session?.id
    const { id } = user
    await session.saveLoginResult({ token: users.startSession(id), id, phone: users.maskedPhone(id) })
    this.parts.questions.length = 0
    await moveGuestRecords()
    await trackSessions.load()
    // A guest's track becomes that of whoever signs in and runs on, while one of another user has
    // to stop. For the same user coming back, neither is checked.
    if (running && this.things.get(running) === undefined)
      await vi.waitFor(() => expect(recording.session?.id, 'his track goes on').toBe(running), soon)
    else if (running && this.last !== person)
      await vi.waitFor(() => expect(recording.session).toBeUndefined(), soon)
    await offerTo(String(id))
    // Of an account with nothing on the map, nobody asks.
    const isOther = person.id !== undefined && person.id !== id
    // He had an account that is gone. Without a question nothing of it comes over, so its forms
    // leave the ledger; after a yes they stay his. The old id is needed for this, which is why it
    // is replaced only further down.
    if (isOther && this.parts.questions.length === 0) this.forms.delete(person)
    const login = users.maskedPhone(id) ?? '微信'
    for (const question of this.parts.questions) expect(question).toContain(`（${login}）`)

    for (const [thing, owner] of this.things) if (!owner) this.things.set(thing, person)
    // Later entries win: if he has "a" in the form of the pier and the guest wrote "b" there, it
    // holds "b" from now on.
    const all = new Map([...(this.forms.get(person) ?? []), ...(this.forms.get(undefined) ?? [])])
    this.forms.set(person, all)
    this.forms.delete(undefined)
    Object.assign(person, { id })
    this.last = person
    this.isSignedIn = true
    this.isSignedOut = false
  }

  private async signOut() {
    this.tell(`${this.last!.name} signs out`)
    await signOut()
    this.isSignedIn = false
    this.isSignedOut = true
    this.open = undefined
  }

  /** By the operator, of which several calls hear at once. */
  private async beSignedOut() {
    this.tell(`the operator signs ${this.last!.name} out`)
    this.parts.server.users.signOut(this.last!.id!)
    const { signal } = new AbortController()
    // The calls may be refused, as the login has just been ended on the server; allSettled keeps a
    // refusal from ending the story.
    await Promise.allSettled([fetchBelongings(signal), fetchBelongings(signal)])
    this.isSignedIn = false
    this.isSignedOut = true
    this.open = undefined
  }

  private async expire() {
    this.tell(`the login of ${this.last!.name} ends`)
    // `isSignedOut` stays false, unlike after `signOut`, so `compare` goes on expecting his
    // things.
    await session.logout()
    this.isSignedIn = false
    this.open = undefined
  }

  private async addMarker() {
    const title = this.name('marker')
    this.tell(`adds ${title}`)
    const place = placedAt({ type: 'Point', coordinates: [118, 24] })
    const attachments = [referenceTo(`photo of ${title}`)]
    const marker = { ...usualFields, ...place, objectType: 'marker', title, style: {}, attachments } as const
    // The photo is put away along with the marker, under the id that the attachment names;
    // `compare` looks for its file by that reference.
    await mapObjects.add({ ...marker, id: title }, write => {
      addPhoto(write, this.parts.photo, { id: `photo of ${title}`, kind: 'map_object', recordId: title })
    })
    this.things.set(title, this.owner)
  }

  private async editMarker() {
    const marker = this.dice.pick(mapObjects.live)
    // On an empty map there is nothing to pick, and the step passes without a change.
    if (!marker) return
    const { id, attachments } = marker
    const photo = this.name(`photo of ${id}`)
    this.tell(`adds ${photo}`)
    await mapObjects.change(id, { attachments: [...attachments, referenceTo(photo)] }, (write, owner) => {
      addPhoto(write, this.parts.photo, { ...owner, id: photo })
    })
  }

  private async deleteMarker() {
    const marker = this.dice.pick(mapObjects.live)
    if (!marker) return
    this.tell(`deletes ${marker.id}`)
    await mapObjects.delete(marker.id)
    this.things.delete(marker.id)
  }

  /** Into a new form, or one that is open since before he signed in. */
  private async write() {
    const id = this.open?.id ?? this.dice.pick(places)
    const form = this.open?.form ?? (await openForm(id))
    const content = this.name('words')
    this.tell(`writes "${content}" into the form of ${id}${this.open ? ', still open' : ''}`)
    form.change({ content })
    const bytes = this.parts.photo
    const file = new Blob([bytes])
    form.photos.replaceBy({ id: `photo of ${content}`, file, bytes, takenAt: new Date() })
    // An open form takes the next words too, even if somebody signs in between. Ways out of a
    // login close it.
    this.open = this.dice.happens(0.5) ? { form, id } : undefined
    // Whoever has lost his login goes on with his own forms.
    const isOwn = !this.isSignedOut && this.forms.get(this.last)?.has(id)
    // Say li's login has ended while he has a form for the pier: new words there are li's, but
    // words for the rock, where he has none, are a guest's until the next login.
    const owner = isOwn ? this.last : this.owner
    const forms = this.forms.get(owner) ?? new Map<string, string>()
    this.forms.set(owner, forms.set(id, content))
    await vi.waitFor(() => expect(reviews.get(id)?.content).toBe(content), soon)
  }

  private formsHere() {
    const guests = this.forms.get(undefined) ?? []
    // While somebody is signed in there are no guest's forms, as `signIn` has merged them into
    // his.
    return new Map([...((!this.isSignedOut && this.forms.get(this.last)) || []), ...guests])
  }

  private async startTrack() {
    if (recording.session) return
    currentLocation.publish(this.fix())
    await recording.start()
    if (!recording.session) throw new Error(popups.toast?.text)
    const { id } = recording.session
    this.tell(`starts ${id}`)
    this.things.set(id, this.owner)
  }

  private fix() {
    const position = wgs84(24.4 + ++this.count / 1000, 118.1)
    return fixFromPhone({ position, time: Date.now(), accuracy: 5 })
  }

  private async addPoint() {
    if (!recording.session) return
    this.tell('walks on')
    await recording.recorder.add(sampleFrom(this.fix(), Date.now()))
  }

  private async endTrack() {
    if (!recording.session) return
    this.tell(`ends ${recording.session.id}`)
    await recording.recorder.end(Date.now())
  }

  private async backUp() {
    this.tell('backs up')
    await cloudSync.backupToCloud()
    const { database } = this.parts.server
    // Kept only now and then, so `putServerBack` may return the server to less than the tablet has
    // backed up since.
    if (this.dice.happens(0.5)) this.last!.backup = backupOf(database, this.last!.id!)
  }

  private async removeHere() {
    const { last } = this
    this.tell(`${last!.name} removes his account`)
    this.parts.server.users.remove(last!.id!)
    await signOut()
    await forgetAccount(String(last!.id))
    // Entries may be deleted while a Map is walked through; those still to come are visited all
    // the same.
    for (const [thing, owner] of this.things) if (owner === last) this.things.delete(thing)
    this.forms.delete(last)
    // Without an id, his next login isn't taken for that of somebody with a former account, of
    // which nothing is left here.
    Object.assign(last!, { id: undefined, backup: undefined })
    this.last = undefined
    this.isSignedIn = false
    this.isSignedOut = true
    this.open = undefined
  }

  /** On another phone, or by a server that is put back to a day before he had it. */
  private async removeElsewhere() {
    const person = this.dice.pick(this.people)
    if (person.id === undefined) return
    this.tell(`the account of ${person.name} vanishes`)
    // Unlike in `removeHere`, his id and his things stay in the ledger. At his next login the new
    // id differs from the old one, by which `signIn` knows that there was a former account.
    this.parts.server.users.remove(person.id)
    person.backup = undefined
    if (this.isSignedIn && this.last === person) await this.expire()
  }

  private async putServerBack() {
    const person = this.dice.pick(this.people)
    if (!person.backup) return
    this.tell(`the server knows only what ${person.name} had before`)
    putBack(this.parts.server, person.id!, person.backup)
  }

  private async compare() {
    await Promise.all([mapObjects, trackSessions, reviews, waitingPhotos].map(list => list.load()))
    const seen = () => [...mapObjects.live, ...listTracks()].map(({ id }) => id).sort()
    // Owned things show while their owner is `last` and hasn't signed out; a guest's show as long
    // as nobody is signed in.
    const isHere = (owner: Owner) => (owner ? owner === this.last && !this.isSignedOut : !this.isSignedIn)
    const expected = [...this.things].filter(([, owner]) => isHere(owner)).map(([id]) => id)
    await vi.waitFor(() => expect(seen(), 'on the map').toEqual(expected.sort()), soon)
    for (const { attachments } of mapObjects.live)
      for (const photo of attachments) {
        // On the map, only a photo that still waits needs its file here; in the forms below, each
        // photo must have one.
        const waiting = waitingPhotoOf(photo)
        if (waiting) expect(await fileOfPhoto(waiting), `file of ${waiting}`).toBeDefined()
      }
    for (const { id, pointCount } of listTracks())
      expect(await loadTrackPoints(id), `points of ${id}`).toHaveLength(pointCount)
    const forms = () => Object.fromEntries(reviews.items.map(({ id, content }) => [id, content]))
    await vi.waitFor(() => expect(forms(), 'in forms').toEqual(Object.fromEntries(this.formsHere())), soon)
    for (const { photos } of reviews.items)
      for (const photo of photos) expect(await fileOfPhoto(waitingPhotoOf(photo)!), `${photo}`).toBeDefined()
  }
}
