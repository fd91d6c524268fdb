/*
 * Plays random histories of somebody filling in catch forms on simulated phones over a failing
 * network, and checks what others get to see in the end. A History draws its steps from the dice,
 * works the phones and writes down in Words what was handed over or taken back. A World supplies
 * phones, network and the outsider's view, once on this server with two phones and once on
 * MakerServer with one. After the random steps the phones exchange without faults, and then the
 * model is compared with what is seen.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { MakerServer } from '../../e2e/maker/MakerServer'
import { gcj02 } from '../../src/base/coordinates'
import type { CatchDraft } from '../../src/catches/drafts/catchDraft'
import { randomHistories } from '../histories.testing'
import { startTestServer } from '../server.testing'
import { Dice } from '../world/dice'
import { BadNetwork, type DraftPhone, newDraftPhone } from './DraftPhone.testing'

/** Whoever is asked about his home keeps it hidden. */
vi.mock('../../src/common/popups/dialogs', () => ({ askYesOrNo: async () => true }))
vi.mock('../../src/net/usageLog', () => ({ reportRetentionEvent: () => {} }))
vi.mock('../../src/platform/appState', () => ({ onAppState: () => () => {} }))
vi.mock('../../src/platform/log', () => ({ logDebug() {}, logInfo() {}, logWarning() {}, logError() {} }))
vi.mock('../../src/net/sendFiles', () => ({
  async sendFiles(url: string, { body, headers }: { body: Blob; headers: Record<string, string> }) {
    const answer = await fetch(url, { method: 'PUT', body, headers })
    return { status: answer.status, body: await answer.json().catch(() => null) }
  },
}))
vi.stubGlobal('addEventListener', () => {})
vi.stubGlobal('removeEventListener', () => {})

/**
 * Each reading of the clock is a millisecond later than the one before, so decisions stamped by
 * separate readings never tie in laterOf.
 */
let time = Date.now()
beforeEach(() => {
  vi.spyOn(Date, 'now').mockImplementation(() => ++time)
})

const jpeg = new Uint8Array(createCanvas(2, 2).toBuffer('image/jpeg')).buffer
const fish = { fishId: '301', fishName: '黑鲷', fishImage: '' }
const places = [gcj02(24.43, 118.1), gcj02(24.5, 118.2), gcj02(24.61, 118.12)]

/** A catch as others see it. */
interface Seen {
  id: string
  /**
   * Both worlds add a space at the end, so a catch whose text came back as the bare name is still
   * found by name and space.
   */
  content: string
  isPlaceSeen: boolean
}

interface World {
  phones: DraftPhone[]
  network: BadNetwork
  /** Another one for each history. */
  newUser(seed: number): number
  seen(): Promise<Seen[]>
}

const askedFor = ['showLocation', 'isShared'] as const
/** Whether others may see the place, and the catch at all; and when its angler decided it. */
type Audience = Record<(typeof askedFor)[number], { time: number; isOpen: boolean }>

/**
 * A choice without an edit gets time 0 and so loses to any dated one: edits of { showLocation: 5 }
 * give 5 for the place and 0 for sharing.
 */
const audienceOf = ({ edits, ...draft }: Pick<CatchDraft, 'edits' | keyof Audience>) =>
  Object.fromEntries(
    askedFor.map(each => [each, { time: edits[each] ?? 0, isOpen: draft[each] }]),
  ) as Audience

/** Of each decision the later one. */
const laterOf = (one: Audience, other: Audience) =>
  Object.fromEntries(
    askedFor.map(each => [each, other[each].time >= one[each].time ? other[each] : one[each]]),
  ) as Audience

/** What its angler has handed over of a catch. */
interface Words {
  name: string
  contents: string[]
  isGone: boolean
  audience: Audience
  /** As it was before each draft that may never go out. */
  before: Map<string, Audience>
}

/** Somebody opens his catches on the way, changes half a thing, is called off, comes back, and gives up what he began. */
class History {
  readonly story: string[] = []
  private readonly dice: Dice
  private readonly words: Words[] = []
  /**
   * Numbers catches, photos and texts alike, so none repeats within a history: seed 7 begins with
   * the catch 7-1 and its photo 7-1-2.
   */
  private count = 0

  constructor(
    readonly seed: number,
    private readonly world: World,
  ) {
    this.dice = new Dice(seed)
  }

  async play() {
    const { phones, network, newUser } = this.world
    const user = newUser(this.seed)
    // The network outlives a single history, so what an earlier one left there is cleared.
    network.late = []
    for (const phone of phones) await phone.signIn(user)
    await this.begin(phones[0]!)
    for (let step = this.dice.whole(5, 20); step > 0; step--) {
      const phone = this.dice.pick(phones)
      // A tenth of the steps begin a catch; of the rest 65 in 100 open one, which is 58.5% of all,
      // and 31.5% exchange.
      if (this.dice.happens(0.1)) await this.begin(phone)
      else if (this.dice.happens(0.65)) await this.open(phone)
      else await this.exchange(phone)
    }
    // In the second round the first phone exchanges again after the second has sent its share.
    for (const phone of [...phones, ...phones]) await phone.exchange()
    await this.compare()
  }

  /** Edits of one catch have the same id on all phones. */
  private nameOf = (phone: DraftPhone, draftId: string) => `${this.world.phones.indexOf(phone)} ${draftId}`

  private tell(phone: DraftPhone, text: string) {
    this.story.push(`${'ab'[this.world.phones.indexOf(phone)]}: ${text}`)
  }

  /**
   * One draw in five goes well, and a lost answer is twice as likely as either other fault.
   */
  private async exchange(phone: DraftPhone) {
    const kind = this.dice.pick([undefined, 'question', 'answer', 'answer', 'busy'] as const)
    const after = this.dice.whole(0, 2)
    this.tell(phone, `sends; ${kind ? `${kind} lost after ${after}` : 'all goes well'}`)
    await phone.exchange(kind && { after, kind, act: () => this.open(phone) })
  }

  private async begin(phone: DraftPhone) {
    const name = `${this.seed}-${++this.count}`
    const photo = `${name}-${++this.count}`
    // Fish times lie about an hour back and move on with the count, so they differ within a
    // history: at count 2 it is 3,596 seconds ago.
    const draft = phone.newDraft({
      photos: [phone.referenceTo(photo)],
      place: { position: this.dice.pick(places), city: '厦门市' },
      showLocation: this.dice.happens(0.5),
      fish,
      content: `${name} `,
      fishTime: ++time - 3_600_000 + 2000 * this.count,
    })
    await phone.writeRecords(write => {
      write.put(phone.catchDrafts, draft)
      phone.addPhoto(write, jpeg, { id: photo, hash: photo, kind: 'catch', recordId: draft.id })
    })
    this.words.push({ name, contents: [], isGone: false, audience: audienceOf(draft), before: new Map() })
    this.tell(phone, `begins ${name}`)
    await this.leave(phone, this.words.at(-1)!, draft.id)
  }

  private async open(phone: DraftPhone) {
    const words = this.dice.pick(this.words)
    // Without the space 7-1 would also match 7-12.
    const isOf = ({ content }: { content: string }) => content.startsWith(`${words.name} `)
    const kept = phone.catchDrafts.items.find(draft => !phone.isFinished(draft) && isOf(draft))
    const seen = (await this.world.seen()).find(isOf)
    if (words.isGone || (!kept && !seen)) return
    if (kept && this.dice.happens(0.15)) return this.giveUp(phone, words, kept)
    const draft = kept ?? (await phone.fetchPublishedCatch(seen!.id, new AbortController().signal))
    phone.holdDraft(draft)
    // Read afresh for each change, since the one before may have stored a newer draft; a fetched
    // catch may not be in catchDrafts yet, so it serves as the fallback.
    for (let changes = this.dice.whole(1, 3); changes > 0; changes--)
      await this.change(phone, words, phone.catchDrafts.get(draft.id) ?? draft)
    await this.leave(phone, words, draft.id)
    phone.releaseDraft(draft)
  }

  private async change(phone: DraftPhone, { name }: Words, draft: CatchDraft) {
    const what = this.dice.pick(['content', 'place', 'visibility', 'visibility', 'sharing', 'photo'])
    this.tell(phone, `changes the ${what} of ${name}`)
    if (what === 'content') return phone.changeDraft(draft, { content: `${name} ${++this.count}` })
    if (what === 'visibility') return phone.changeDraft(draft, { showLocation: !draft.showLocation })
    if (what === 'sharing') return phone.changeDraft(draft, { isShared: !draft.isShared })
    if (what === 'place')
      return phone.changeDraft(draft, { place: { position: this.dice.pick(places), city: '厦门市' } })
    const added = `${name}-${++this.count}`
    const photos = [...draft.photos.slice(1), phone.referenceTo(added)]
    await phone.writeRecords(write => {
      phone.addPhoto(write, jpeg, { id: added, hash: added, kind: 'catch', recordId: draft.id })
      phone.storeDraft(write, draft, present => phone.changedDraft(present, { photos }))
    })
  }

  private async leave(phone: DraftPhone, words: Words, id: string) {
    const draft = phone.catchDrafts.get(id)
    if (!draft) return
    const how = this.dice.pick(['hands it over', 'hands it over', 'goes back', 'is called off'])
    this.tell(phone, `${how}: ${words.name}, ${draft.showLocation ? 'shown' : 'hidden'}`)
    if (how === 'is called off') return
    if (how === 'goes back') {
      if (draft.catchId || draft.handedOver) await phone.dropChanges(draft)
      return this.noteTakenBack(phone, words, draft)
    }
    await phone.handOver(draft)
    words.contents.push(draft.content)
    // On the first handing over of a draft the audience until now is kept, to return to if the
    // draft is taken back.
    if (!draft.handedOver && !draft.tried) words.before.set(this.nameOf(phone, id), words.audience)
    // Decision by decision the later wins: a model with the place at 40 and sharing at 12, met by
    // a draft with 30 and 20, ends up with 40 and 20.
    words.audience = laterOf(words.audience, audienceOf(draft))
  }

  private async giveUp(phone: DraftPhone, words: Words, draft: CatchDraft) {
    this.tell(phone, `gives up ${draft.catchId ? 'the changes of ' : ''}${words.name}`)
    // Without a catchId the whole catch is withdrawn and must not be seen; with one, just the
    // changes are, and the catch stays.
    if (!draft.catchId) words.isGone = true
    await phone.withdrawDraft(draft)
    this.noteTakenBack(phone, words, draft)
  }

  /** What never went out is as if it had not been said. */
  private noteTakenBack(phone: DraftPhone, words: Words, { id, handedOver }: CatchDraft) {
    const left = phone.catchDrafts.get(id)
    if (left && !left.end) return
    const before = words.before.get(this.nameOf(phone, id))
    // What the remaining draft still says counts. Otherwise a choice goes back to what it was, but
    // just where the current one came from this draft: handed over at 40 and still 40, it is
    // undone; had another phone decided at 55, the times differ and 55 stays.
    for (const each of askedFor)
      if (left?.edits[each]) words.audience = laterOf(words.audience, audienceOf(left))
      else if (before && handedOver && words.audience[each].time === (handedOver.edits[each] ?? 0))
        words.audience = { ...words.audience, [each]: before[each] }
  }

  private async compare() {
    const seen = await this.world.seen()
    for (const { name, contents, isGone, audience } of this.words) {
      const own = seen.filter(({ content }) => content.startsWith(`${name} `) || content === name)
      // A catch never handed over must not exist, and one handed over must exist once, even if a
      // lost answer made the phone send it again.
      expect(own.length, `${name} is there`).toBe(isGone || contents.length === 0 ? 0 : 1)
      for (const { content, isPlaceSeen } of own) {
        expect(contents.map(each => each.trim())).toContain(content.trim())
        const mayBeSeen = askedFor.every(each => audience[each].isOpen)
        // Checked in one direction: a place that may be seen but is not does not fail the test.
        if (!mayBeSeen) expect(isPlaceSeen, `the place of ${name} is seen`).toBe(false)
      }
    }
  }
}

async function ownWorld(): Promise<World & { close(): unknown }> {
  const server = await startTestServer()
  const network = new BadNetwork(server)
  const stranger = server.angler(10003)
  // Replaced by newUser and read by seen, so the histories of a world must run one after another.
  let user = server.users.find(10002)!
  const phones = [await newDraftPhone(server, network), await newDraftPhone(server, network)]
  return {
    phones,
    network,
    newUser(seed) {
      user = server.users.arrive('phone', String(13900000000 + seed)).user
      return user.id
    },
    close: server.close,
    async seen() {
      const own = server.catches.ownOf(user).list({ size: 200, order: 'newest' })
      return Promise.all(
        own.map(async ({ id, content }) => {
          // Asked as another user, because the owner's view says nothing about what is hidden from
          // others; an answer without data counts as not seen.
          const { data } = await stranger.get('/v1/catch/getCatchDetail', { id })
          return { id: String(id), content: `${content} `, isPlaceSeen: data?.lat !== undefined }
        }),
      )
    },
  }
}

async function makerWorld(): Promise<World & { close(): unknown }> {
  const server = new MakerServer()
  const network = new BadNetwork(server)
  return {
    phones: [await newDraftPhone({}, network)],
    network,
    newUser: seed => seed,
    close: server.close,
    // No stranger is asked here; the place counts as seen when both flags told to the server are
    // open.
    async seen() {
      expect([...server.complaints]).toEqual([])
      return [...server.answers.told].map(([id, told]) => ({
        id: id!,
        content: `${told.content} `,
        isPlaceSeen: told.addressOpen === '1' && told.shareFriends === '1',
      }))
    },
  }
}

const { timeout, play } = randomHistories(100)

test.each([
  ['this server', ownWorld],
  ['the maker’s', makerWorld],
])(
  'what was only tried in a form never goes out, and no place is seen that its last word hides, on %s',
  { timeout },
  async (_, start) => {
    const world = await start()
    await play(seed => new History(seed, world))
    await world.close()
  },
)

afterAll(() => vi.unstubAllGlobals())
