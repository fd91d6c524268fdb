/*
 * Plays random days of an angler who uses two phones in bad networks, and checks that the server
 * ends up with what he said last. Each step changes both the real drafts and a simple record of
 * his words, and at the end a stranger's view of each catch is compared with that record. If a
 * backup was taken on the way, the server is then set back to it, and the phones have to hide
 * again what was hidden or deleted. Server, network and phones are shared, so histories must run
 * one after another; the seed decides the dice, and the story tells what happened.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, expect, test, vi } from 'vitest'
import { type Gcj02, gcj02 } from '../../src/base/coordinates'
import type { CatchDraft } from '../../src/catches/drafts/catchDraft'
import type { User } from '../account/users'
import { randomHistories } from '../histories.testing'
import { startTestServer } from '../server.testing'
import { type Backup, backupOf, putBack } from '../sync/userBackup.testing'
import { Dice } from '../world/dice'
import { BadNetwork, type DraftPhone, newDraftPhone } from './DraftPhone.testing'

/** Whoever is asked about his home keeps it hidden. */
vi.mock('../../src/common/popups/dialogs', () => ({ askYesOrNo: async () => true }))
vi.mock('../../src/net/usageLog', () => ({ reportRetentionEvent: () => {} }))
vi.mock('../../src/platform/appState', () => ({ onAppState: () => () => {} }))
vi.mock('../../src/platform/log', () => ({ logDebug() {}, logInfo() {}, logWarning() {}, logError() {} }))
// Uploads become plain PUT requests through fetch, which works without the platform's own way of
// sending files.
vi.mock('../../src/net/sendFiles', () => ({
  async sendFiles(url: string, { body, headers }: { body: Blob; headers: Record<string, string> }) {
    const answer = await fetch(url, { method: 'PUT', body, headers })
    return { status: answer.status, body: await answer.json() }
  },
}))
vi.stubGlobal('addEventListener', () => {})
vi.stubGlobal('removeEventListener', () => {})

// Two words on one thing never fall within the same millisecond.
let time = Date.now()
// The clock moves by being read, not by waiting: each reading is one millisecond after the last.
vi.spyOn(Date, 'now').mockImplementation(() => ++time)

const server = await startTestServer()
afterAll(() => server.close())
const network = new BadNetwork(server)
const phones = [await newDraftPhone(server, network), await newDraftPhone(server, network)]
const stranger = server.angler(10003)
/**
 * Copied into an array of its own, since the buffer behind a Node Buffer may be larger than the
 * picture.
 */
const jpeg = new Uint8Array(createCanvas(2, 2).toBuffer('image/jpeg')).buffer

const fish = { fishId: '301', fishName: '黑鲷', fishImage: '' }
/** Far from any water. */
const home = gcj02(24.61, 118.12)
const places = [gcj02(24.43, 118.1), gcj02(24.5, 118.2), home]
/**
 * Three decimals are about a hundred metres: enough to tell the places apart, and coarse enough to
 * ignore small errors of rounding.
 */
const nameOf = ({ lat, lng }: Pick<Gcj02, 'lat' | 'lng'>) => `${lat.toFixed(3)} ${lng.toFixed(3)}`

/** What a backup holds of somebody's catches. */
const tables = ['catches', 'quick_catches', 'gone_catch_drafts']

/** What the owner has said last of a catch. */
interface LastWords {
  /**
   * Also the first content, and the id and hash of the first photo.
   */
  name: string
  /** The phone on which its place was hidden last, if it was. */
  hiddenOn?: DraftPhone
  /** Of the drafts that speak of it, on any phone. */
  drafts: string[]
  isCard: boolean
  /**
   * Stays once it is known, even when the catch is gone, so that a stranger can still ask for it.
   */
  id?: number
  isGone: boolean
  content: string
  /**
   * What the owner wants. The app may still hide a place far from water.
   */
  isShown: boolean
  /** Wherever he has let others see it. */
  shownAt: string[]
  /** Their addresses. */
  photos: string[]
}

/** A few days of an angler with two phones, both in bad networks. */
class History {
  readonly story: string[] = []
  private readonly dice: Dice
  private readonly user: User
  private readonly words: LastWords[] = []
  /**
   * Shared by names, contents and photos, so that none of them comes twice in a history.
   */
  private count = 0
  private backup?: Backup

  constructor(readonly seed: number) {
    this.dice = new Dice(seed)
    this.user = server.users.arrive('phone', String(13900000000 + seed)).user
  }

  async play() {
    // Requests held back in an earlier history must not arrive in this one.
    network.late = []
    for (const phone of phones) await phone.signIn(this.user.id)
    // Gives the steps below a catch to work on.
    await this.publish(phones[0]!)
    const steps = this.dice.whole(5, 20)
    for (let step = 0; step < steps; step++) {
      const phone = this.dice.pick(phones)
      // A later backup replaces an earlier one, and many histories have none.
      if (this.dice.happens(0.1)) this.backup = backupOf(server.database, this.user.id, tables)
      // Each chance applies to what the ones before have left: about 5% publish, 9.5% remove, 51%
      // change, 7% hide and 27% exchange.
      if (this.dice.happens(0.05)) await this.publish(phone)
      else if (this.dice.happens(0.1)) await this.remove(phone)
      else if (this.dice.happens(0.6)) await this.change(phone)
      else if (this.dice.happens(0.2)) await this.hide(phone)
      else await this.exchange(phone)
      if (this.dice.happens(0.1)) await this.arriveLate()
    }
    // Compared too early, a change that still waits on a phone would look like a lost one. So both
    // phones send twice, and the last late requests arrive after that.
    for (const phone of [...phones, ...phones]) await this.sendAll(phone)
    await this.arriveLate()
    for (const words of this.words) await this.compare(words)
    // Comes last, because the older state no longer matches what the comparison above expects.
    if (this.backup) await this.loseServer(this.backup)
  }

  /** Another one goes on from a backup. Once both phones have been in use again, nobody sees more than before. */
  private async loseServer(backup: Backup) {
    putBack(server, this.user.id, backup)
    // A phone may still be noting what it has hidden last, and says it at its next start.
    await vi.waitFor(
      async () => {
        // Each attempt starts the phones afresh and stops them after its check, even a failed one,
        // so that no attempts pile up.
        const life = new AbortController()
        for (const phone of phones) phone.hideAgain(life.signal).catch(() => undefined)
        await this.expectSecrets().finally(() => life.abort())
      },
      { timeout: 20_000 },
    )
  }

  private async expectSecrets() {
    // Uses the number noted earlier, as catchOf finds nothing for a catch that is gone. Catches
    // that are shown aren't checked, since the backup may be older than their showing.
    for (const { name, id = 0, isGone, isShown } of this.words) {
      const { code, data } = await stranger.get('/v1/catch/getCatchDetail', { id })
      if (isGone) expect(code, `${name} stays gone`).toBe(404)
      else if (!isShown) expect(data?.lat, `the place of ${name} stays hidden`).toBeUndefined()
    }
  }

  private tell(phone: DraftPhone, text: string) {
    this.story.push(`${'ab'[phones.indexOf(phone)]}: ${text}`)
  }

  private async publish(phone: DraftPhone) {
    const name = `${this.seed}-${++this.count}`
    const position = this.dice.pick(places)
    const [isCard, isShown] = [this.dice.happens(0.4), this.dice.happens(0.5)]
    const draft = phone.newDraft({
      photos: [phone.referenceTo(name)],
      place: { position },
      showLocation: isShown,
      fish,
      content: name,
      ...(isCard && { card: { hash: name, isNamed: true } }),
    })
    // The draft and its photo are written together, tied by recordId. Under the same hash catchOf
    // later finds a card.
    await phone.writeRecords(write => {
      write.put(phone.catchDrafts, draft)
      phone.addPhoto(write, jpeg, { id: name, hash: name, kind: 'catch', recordId: draft.id })
    })
    // A card is filled in once the server has looked at its photo.
    if (isCard) await phone.exchange()
    await phone.handOver(draft)
    const shownAt = isShown ? [nameOf(position)] : []
    const drafts = [draft.id]
    const photos = [this.addressOf(phone, phone.referenceTo(name))]
    this.words.push({ name, drafts, isCard, isGone: false, content: name, isShown, shownAt, photos })
    this.tell(phone, `${isCard ? 'photographs' : 'publishes'} ${name}, ${isShown ? 'shown' : 'hidden'}`)
  }

  private async change(phone: DraftPhone) {
    const [words, draft] = (await this.openAny(phone)) ?? []
    if (!words || !draft) return
    // Visibility and place stand twice, so each is chosen in two cases of six.
    const what = this.dice.pick(['content', 'photos', 'visibility', 'visibility', 'place', 'place'])
    if (what === 'photos') await this.changePhotos(phone, draft, words)
    else if (what === 'content') {
      words.content = `${words.name} ${++this.count}`
      await phone.changeDraft(draft, { content: words.content })
    } else {
      const isMoved = what === 'place'
      const position = isMoved ? this.dice.pick(places) : draft.place!.position
      const showLocation = isMoved ? draft.showLocation : !draft.showLocation
      // Moving a catch doesn't show it: if it was hidden on phone b while the draft on phone a
      // still shows it, a move on a leaves it hidden. A move of a hidden draft does count as
      // hiding.
      if (!isMoved || !showLocation) words.isShown = showLocation
      if (showLocation) words.shownAt.push(nameOf(position))
      await phone.changeDraft(draft, { place: { position }, showLocation })
    }
    // In three cases of ten the draft stays open on the phone until sendAll hands it over.
    const isDone = this.dice.happens(0.7)
    if (isDone) await phone.handOver(draft)
    // Only a finished hiding is promised to work at once, so an unfinished change or a shown place
    // clears the phone that hide would check.
    if (words.isShown || !isDone) words.hiddenOn = undefined
    else if (!phone.catchDrafts.get(draft.id)?.showLocation) words.hiddenOn = phone
    this.tell(
      phone,
      `changes the ${what} of ${words.name}, ${words.isShown ? 'shown' : 'hidden'}${isDone ? '' : ', but isn’t done'}`,
    )
  }

  private async changePhotos(phone: DraftPhone, draft: CatchDraft, words: LastWords) {
    if (draft.card) return
    // Takes a photo off only if both the record and this draft have another; otherwise one is
    // added. So no catch loses its last photo.
    const [removed = ''] = words.photos.length > 1 && draft.photos.length > 1 ? draft.photos : []
    const added = `${words.name}-${++this.count}`
    const photos = removed ? draft.photos.slice(1) : [...draft.photos, phone.referenceTo(added)]
    const address = this.addressOf(phone, removed || phone.referenceTo(added))
    words.photos = words.photos.filter(each => each !== address)
    if (!removed) words.photos.push(address)
    await phone.writeRecords(write => {
      write.put(phone.catchDrafts, phone.changedDraft(draft, { photos }))
      // A photo that already lies on the server has no waiting file, and then there is nothing to
      // remove here.
      if (removed) phone.removePhoto(write, phone.waitingPhotoOf(removed) ?? '')
      else phone.addPhoto(write, jpeg, { id: added, kind: 'catch', recordId: draft.id })
    })
  }

  /** Where a photo lies on the server, or will do so. */
  private addressOf(phone: DraftPhone, photo: string): string {
    // The name follows from the angler and the photo's id, so the address is known before the
    // upload.
    const id = phone.waitingPhotoOf(photo)
    return id ? `/files/${server.pictures.newName(this.user.id, id)}` : photo
  }

  /** A draft that lies on the phone, or what the server has. */
  private async openAny(phone: DraftPhone): Promise<[LastWords, CatchDraft] | undefined> {
    const words = this.words.length > 0 ? this.dice.pick(this.words) : undefined
    // A draft on the phone goes before the server's version, as he would go on with what he has
    // begun; of several, the last is taken.
    const kept = this.draftsOn(phone, words).at(-1)
    const id = words && this.catchOf(words)
    if (!words || (!kept && id === undefined)) return undefined
    if (kept) return phone.isUnsentCard(kept) ? undefined : [words, kept]
    const draft = await phone.fetchPublishedCatch(String(id), new AbortController().signal)
    // Noted so that later steps on this phone recognise the new draft as speaking of the same
    // catch.
    words.drafts.push(draft.id)
    return [words, draft]
  }

  private draftsOn = (phone: DraftPhone, words?: LastWords) =>
    phone.catchDrafts.items.filter(draft => words?.drafts.includes(draft.id) && !phone.isFinished(draft))

  private async remove(phone: DraftPhone) {
    const words = this.words.length > 0 ? this.dice.pick(this.words) : undefined
    // A draft that knows its catch number is an edit of something published; withdrawing it would
    // leave the catch, so that case is deleted by number.
    const draft = this.draftsOn(phone, words).find(({ catchId }) => catchId === undefined)
    const id = words && this.catchOf(words)
    if (!words || (!draft && id === undefined)) return
    words.isGone = true
    // It may go out while he is asked.
    if (draft && this.dice.happens(0.5)) await phone.exchange()
    if (draft) await phone.withdrawDraft(draft)
    else await phone.deleteCatch(String(id))
    this.tell(phone, `${draft ? 'withdraws' : 'deletes'} ${words.name}`)
  }

  private async exchange(phone: DraftPhone) {
    const kind = this.dice.pick([undefined, 'question', 'answer', 'late', 'busy'] as const)
    const after = this.dice.whole(0, 1)
    this.tell(phone, `sends; ${kind ? `${kind} after ${after}` : 'all goes well'}`)
    // The network fails after none or one of the requests, and meanwhile the owner makes another
    // change, which must not be lost with it.
    await phone.exchange(kind && { after, kind, act: () => this.change(phone) })
  }

  /** Whatever the catch itself waits for: its photos, other catches, or a server that takes no more today. */
  private async hide(phone: DraftPhone) {
    this.tell(phone, 'hides')
    const life = new AbortController()
    phone.hideAgain(life.signal).catch(() => undefined)
    // Just the catches hidden last on this phone: it can't be expected to know of a hiding on the
    // other one.
    const hidden = this.words.filter(({ hiddenOn }) => hiddenOn === phone).map(words => this.catchOf(words))
    await vi
      .waitFor(async () => {
        for (const id of hidden) {
          const { data } = await stranger.get('/v1/catch/getCatchDetail', { id: id ?? 0 })
          expect(data?.lat, `the place of ${id} is hidden at once`).toBeUndefined()
        }
      })
      .finally(() => life.abort())
  }

  private async sendAll(phone: DraftPhone) {
    await phone.exchange()
    // Drafts that were changed but not handed over would never go out by themselves, so they are
    // finished here, between two exchanges.
    for (const draft of phone.catchDrafts.items)
      if (!phone.isFinished(draft) && !phone.isWaiting(draft)) await phone.handOver(draft)
    await phone.exchange()
  }

  private async arriveLate() {
    // Shuffled, so that an older request can arrive after a newer one.
    for (const arrive of this.dice.shuffled(network.late)) await arrive()
    this.story.push(`${network.late.length} requests arrive late`)
    network.late = []
  }

  /** The number of its catch, while there is one. */
  private catchOf(words: LastWords): number | undefined {
    const sql = 'SELECT catch_id AS id FROM quick_catches WHERE user_id = ? AND hash = ?'
    // Looked up until a number is found: a card by the hash of its photo, any other catch by its
    // first draft.
    words.id ??= words.isCard
      ? server.database.get<{ id?: number }>(sql, this.user.id, words.name)?.id
      : server.catches.idOfDraft(this.user, words.drafts[0])
    // Asked as the owner, so that a catch kept from others still counts as there.
    return server.catches.find(words.id, this.user)?.id
  }

  private async compare(words: LastWords) {
    const id = this.catchOf(words)
    expect(id === undefined, `${words.name} is gone`).toBe(words.isGone)
    if (id === undefined) return
    const { data } = await stranger.get('/v1/catch/getCatchDetail', { id })
    expect(data.content).toBe(words.content)
    const seen = data.lat === undefined ? undefined : nameOf({ lat: data.lat, lng: data.lon })
    // What the app has hidden at home stays so until its owner shows it again.
    const mayBeHidden = !words.isShown || words.shownAt.includes(nameOf(home))
    // Hidden is right if he said so, or if he ever showed it at home, where the mocked answer hid
    // it.
    if (seen === undefined) expect(mayBeHidden, `the place of ${words.name} is hidden`).toBe(true)
    else {
      expect(words.isShown, `the place of ${words.name} is shown`).toBe(true)
      // A visible place must be one that he has shown, and never his home. Which of them came last
      // isn't checked.
      expect(words.shownAt.filter(each => each !== nameOf(home))).toContain(seen)
    }
    // Sorted, as the order of the photos isn't part of the promise.
    expect(data.picList.toSorted()).toEqual(words.photos.toSorted())
    expect(data.picList.every(server.pictures.has)).toBe(true)
  }
}

const { timeout, play } = randomHistories(200)

test(
  'of a catch holds what its owner said last, whatever gets lost or comes late between his phones',
  { timeout },
  () => play(seed => new History(seed)),
)
