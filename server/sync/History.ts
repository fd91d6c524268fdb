/*
 * Plays a random but seeded run of edits, exchanges and sign-ins on two simulated phones and one
 * server, then checks how it ended. A play goes through random steps, then settles both phones
 * with the server, then compares. Each change goes to a phone first and then into the ledger,
 * which also hears of the exchanges between the first step and the settling; from that it works
 * out which final values are allowed. The comparison needs settled phones, as it demands equal
 * content on both and nothing left unsent.
 */
import { expect } from 'vitest'
import { dayMs } from '../../src/base/chinaTime'
import type { LooseRecord } from '../../src/base/readers'
import type { Owner } from '../../src/media/uploads/waitingPhotos'
import type { SyncedRecord } from '../../src/store/SyncedList'
import { photosField, type SyncKind } from '../../src/store/syncKinds'
import type { ServerParts } from '../api'
import { Dice } from '../world/dice'
import { Ledger } from './Ledger'
import type { SimulatedPhone, Trouble } from './SimulatedPhone'

interface Parts {
  server: ServerParts
  phones: [SimulatedPhone, SimulatedPhone]
  /** One that the image host takes. */
  photo: Blob
  newUser(): number
  /** So many milliseconds go by on the phones and on the server. */
  wait(time: number): void
}

/** A few days of somebody with two phones, of which one is lent to somebody else now and then. */
export class History {
  /**
   * The one source of chance for the whole play. One throw more, one less or in another order
   * changes everything that follows for the same seed.
   */
  private readonly random: () => number
  private readonly ledger = new Ledger()
  private readonly user: number
  private readonly other: number
  /**
   * Shared by names and edited values, so that no number comes twice in one history.
   */
  private count = 0
  /** What happened, for whoever has to understand a failure. */
  readonly story: string[] = []

  constructor(
    readonly seed: number,
    private readonly parts: Parts,
  ) {
    const dice = new Dice(seed)
    this.random = () => dice.throw()
    this.user = parts.newUser()
    this.other = parts.newUser()
  }

  async play() {
    for (const phone of this.parts.phones) {
      // Folders must be there before the first step: folderOn takes an id from the list without
      // asking whether it is empty. The default ones are never deleted by changeFolder, so there
      // is something to pick later too.
      await phone.signIn(this.user)
      await phone.ensureDefaultFolders()
    }
    // From 6 to 21 steps.
    const steps = 6 + this.below(16)
    for (let step = 0; step < steps; step++) {
      const phone = this.below(2)
      if (this.random() < 0.65) await this.change(phone)
      else await this.exchange(phone)
      if (this.random() < 0.05) this.rest()
    }
    await this.settle()
    this.compare()
  }

  /** Longer than anybody keeps what he thinks is no longer needed. */
  private rest() {
    // 35 days are more than the 30 after which SyncRecords may empty deleted records and drop old
    // operations, so later exchanges can meet a server that has forgotten them.
    this.parts.wait(35 * dayMs)
    this.story.push('five weeks go by')
  }

  private below = (limit: number) => Math.floor(this.random() * limit)
  /**
   * An empty list gives undefined, as below(0) is 0 and nothing lies there; the throw is used up
   * all the same.
   */
  private pick<T>(from: readonly T[]): T | undefined {
    return from[this.below(from.length)]
  }

  private tell(phone: number, text: string) {
    this.story.push(`${'ab'[phone]}: ${text}`)
  }

  /**
   * With seed 7 and two numbers used already, 'photo' becomes photo7-3. The word in front matters:
   * compare and lend tell subjects apart by how their ids begin.
   */
  private name = (word: string) => `${word}${this.seed}-${++this.count}`

  private async change(index: number) {
    const phone = this.parts.phones[index]!
    // Repeating a method makes it likelier: of 17 entries 6 edit, 3 add and 1 deletes. They are
    // taken off the object without their this, hence the call below.
    const changes = [
      ...Array<typeof this.addRecord>(3).fill(this.addRecord),
      ...Array<typeof this.addRecord>(6).fill(this.editRecord),
      ...[this.deleteRecord, this.changePhotos, this.changePhotos, this.changeFolder, this.changeFolder],
      ...[this.addTrack, this.addTrack, this.moveTrack],
    ]
    await this.pick(changes)!.call(this, phone, index)
  }

  /** Tracks are recorded, all others are filled in. */
  private async addRecord(phone: SimulatedPhone, index: number) {
    const list = this.pick(phone.ownLists.filter(({ kind }) => kind !== 'track_session'))!
    const id = this.name(list.kind)
    // The form fills in all other fields with its fallbacks, so a new kind of record is covered
    // without being described here.
    const record = list.form.read({ id, folderId: this.folderOn(phone), title: id })
    if (!record) throw new Error(`${list.kind} can't be read without all of its fields: give them fallbacks`)
    const { syncMeta: _, ...blank } = record
    const field = photosField(list.kind)
    const photos = field && this.random() < 0.3 ? [this.name('photo')] : []
    const references = photos.map(phone.referenceTo)
    // The photo is stored through the same write as the record that refers to it, so neither is
    // handed over without the other.
    const added = await list.add({ ...blank, ...(field && { [field]: references }) }, write => {
      for (const photo of photos) this.addPhoto(phone, write, photo, { kind: list.kind, recordId: id })
    })
    // Noted only after the list has taken it, and from what the list gave back, since that is what
    // compare will find.
    this.ledger.note(index, id, this.fieldsOf(phone, list, added))
    this.tell(index, `adds ${id} ${photos}`)
  }

  private addPhoto(
    phone: SimulatedPhone,
    write: Parameters<typeof phone.addPhoto>[0],
    id: string,
    owner: { kind: SyncKind; recordId: string },
  ) {
    phone.addPhoto(write, this.parts.photo, { id, ...(owner as Owner) })
  }

  private folderOn = (phone: SimulatedPhone) => this.pick(phone.listFolders())!.id

  /** Any field of any record: a new text or number, or nothing where a record can be without it. */
  private async editRecord(phone: SimulatedPhone, index: number) {
    const list = this.pick(phone.ownLists)!
    const record = this.pick(list.live)
    if (!record) return
    const { id } = record
    const fields = Object.keys(ownFields(list, record)).filter(
      name => name !== photosField(list.kind) && !ruled[list.kind]?.includes(name),
    )
    const mayMiss = fields.filter(name => list.mayMiss.includes(name))
    // Fields that a record can be without get an extra chance, or their removal would seldom be
    // tried.
    const field = this.pick(this.random() < 0.4 && mayMiss.length > 0 ? mayMiss : fields)!
    const number = ++this.count
    const values =
      field === 'folderId' ? [this.folderOn(phone)] : [`${field}${number}`, number, true, undefined]
    const written = list.form.write(record)
    // The form decides which values suit the field: one is kept only if it is read back unchanged
    // and differs from the present one. If the reader made 12 into '12' or put a fallback in its
    // place, the value is dropped. That may leave none, and then nothing is changed or noted.
    const changes = values.flatMap((value): LooseRecord[] => {
      const read = list.form.read({ ...written, [field]: value ?? null }) as LooseRecord | undefined
      const isNew = (record as object as LooseRecord)[field] !== value
      return read && read[field] === value && isNew ? [{ [field]: value }] : []
    })
    const change = this.pick(changes)
    if (!change) return
    const changed = await list.change(id, change)
    // Only the changed field is noted. Noting the whole record would claim that this phone had set
    // the other fields too, and would hide what the other phone did to them.
    this.ledger.note(index, id, { [field]: this.fieldsOf(phone, list, changed!)[field]! })
    this.tell(index, `gives ${id} the ${field} ${change[field]}`)
  }

  private async deleteRecord(phone: SimulatedPhone, index: number) {
    const list = this.pick(phone.ownLists)!
    const record = this.pick(list.live)
    if (!record) return
    if (list.kind === 'track_session') await phone.discardTrack(record.id)
    else await list.delete(record.id)
    // The ledger treats the field 'deleted' apart from all others: it is what last and fate look
    // for.
    this.ledger.note(index, record.id, { deleted: 'yes' })
    this.tell(index, `deletes ${record.id}`)
  }

  private async changePhotos(phone: SimulatedPhone, index: number) {
    const list = this.pick(phone.ownLists.filter(({ kind }) => photosField(kind)))!
    const field = photosField(list.kind)!
    const record = this.pick(list.live)
    if (!record) return
    const { id } = record
    const photos = (record as object as Record<string, string[]>)[field]!
    // Only the first photo is ever taken off, which is why slice(1) below gives the remaining
    // ones.
    const removed = photos.length > 0 && this.random() < 0.5 ? photos[0] : undefined
    const added = removed ? undefined : this.name('photo')
    const next = added ? [...photos, phone.referenceTo(added)] : photos.slice(1)
    await list.change(id, { [field]: next }, write => {
      if (added) this.addPhoto(phone, write, added, { kind: list.kind, recordId: id })
      const waiting = removed && phone.waitingPhotoOf(removed)
      if (waiting) phone.removePhoto(write, waiting)
    })
    const changed = added ?? (removed && this.nameOf(phone, removed))
    // Each photo counts as a field of its own, such as 'photo photo7-3' with 'there' or 'gone'. So
    // two phones that add different photos to one record don't compete, and both photos are
    // expected in the end.
    if (changed) this.ledger.note(index, id, { [photoPrefix + changed]: added ? 'there' : 'gone' })
    this.tell(index, `${added ? `adds ${added} to` : 'takes a photo off'} ${id}`)
  }

  /** A photo's own name, wherever it lies. */
  private nameOf(phone: SimulatedPhone, reference: string): string {
    return phone.waitingPhotoOf(reference) ?? this.uploadAt(reference)
  }

  private uploadAt(address: string): string {
    const sql = 'SELECT upload_id AS id FROM pictures WHERE name = ? AND user_id = ?'
    const name = address.split('/').at(-1)
    // The address stays in the made-up name, so that a failed comparison shows which photo could
    // not be found.
    return this.parts.server.database.get<{ id: string }>(sql, name, this.user)?.id ?? `unknown ${address}`
  }

  private async changeFolder(phone: SimulatedPhone, index: number) {
    const folder = this.pick(phone.listFolders())!
    const contents = [...phone.mapObjects.live, ...phone.listTracks()].filter(
      ({ folderId }) => folderId === folder.id,
    )
    // Only an empty folder without subfolders that is no default one is deleted; any other is
    // renamed instead. The other phone may still fill it before it hears of the deletion.
    const isLeaf = phone.listFolders().every(({ parentFolderId }) => parentFolderId !== folder.id)
    const name = this.name('folder')
    if (this.random() < 0.4) {
      const { id } = await phone.createFolder(name, this.random() < 0.5 ? folder.id : undefined)
      // Folder names are noted bare, as contentOf gives them, while the fields of records are
      // noted as JSON.
      this.ledger.note(index, id, { name })
      this.tell(index, `makes folder ${id} ${name}`)
    } else if (contents.length === 0 && isLeaf && !phone.isDefaultFolder(folder.id)) {
      await phone.mapFolders.delete(folder.id)
      this.ledger.note(index, folder.id, { deleted: 'yes' })
      this.tell(index, `deletes folder ${folder.id}`)
    } else {
      await phone.renameFolder(folder.id, name)
      this.ledger.note(index, folder.id, { name })
      this.tell(index, `renames folder ${folder.id} to ${name}`)
    }
  }

  private async addTrack(phone: SimulatedPhone, index: number) {
    const id = this.name('track')
    const track = phone.aTrack({ id, interval: 200_000, folderId: this.folderOn(phone), pausedAt: 5 })
    await phone.keepTrack(track)
    this.ledger.note(index, id, this.fieldsOf(phone, phone.trackSessions, track.session))
    this.tell(index, `records ${id}`)
  }

  private async moveTrack(phone: SimulatedPhone, index: number) {
    const track = this.pick(phone.listTracks())
    const folderId = this.folderOn(phone)
    if (!track || track.folderId === folderId) return
    await phone.moveTrack(track.id, folderId)
    // As JSON, because fieldsOf writes it so; the bare id would never match in compare.
    this.ledger.note(index, track.id, { folderId: JSON.stringify(folderId) })
    this.tell(index, `moves ${track.id} to ${folderId}`)
  }

  private async exchange(index: number) {
    const phone = this.parts.phones[index]!
    const kind = this.random() < 0.75 ? 'backupToCloud' : 'pullFromCloud'
    const sent = kind === 'backupToCloud'
    const luck = this.random()
    // Half of the throws choose among the first 6 steps, the others among 30, so that six in ten
    // fall on steps 1 to 6.
    const step = 1 + this.below(this.random() < 0.5 ? 6 : 30)
    if (luck < 0.4) {
      const result = await (sent ? phone.backup() : phone.pull())
      this.tell(index, `${kind}: ${result}`)
      // Only an undisturbed exchange makes knowledge certain. After the disturbed ones below, the
      // ledger takes it as merely possible that either side has heard of the other's changes.
      this.ledger.exchanged(index, { sent, whole: true })
      expect(result).toBe(sent ? '同步成功' : '下拉成功')
    } else if (luck < 0.7) {
      const trouble: Trouble = { step, kind: this.pick(['question', 'answer', 'end'] as const)! }
      const result = await phone.disturbed(kind, trouble)
      this.tell(index, `${kind} with ${trouble.kind} lost at ${step}: ${result}`)
      this.ledger.exchanged(index, { sent, whole: false })
    } else if (luck < 0.9) {
      this.tell(index, `${kind}, and meanwhile at ${step}:`)
      // Told before and after. The first lets the change made meanwhile count as one whose author
      // may have known what the cloud had; the second lets the cloud perhaps know that change
      // already.
      this.ledger.exchanged(index, { sent, whole: false })
      const result = await phone.disturbed(kind, { step, kind: 'answer' }, () => this.change(index))
      this.tell(index, `${result}`)
      this.ledger.exchanged(index, { sent, whole: false })
    } else {
      this.tell(index, `${kind}, and another signs in at ${step}`)
      await phone.disturbed(kind, { step, kind: 'answer' }, () => phone.signIn(this.other))
      this.ledger.exchanged(index, { sent, whole: false })
      await this.lend(phone)
    }
  }

  private async lend(phone: SimulatedPhone) {
    // Signs in again even after the exchange above, which may have ended before the step at which
    // the other came.
    await phone.signIn(this.other)
    const { syncMeta: _, ...blank } = phone.readMapObject({ id: this.name('other') })!
    await phone.mapObjects.add(blank)
    expect(await phone.backup()).toBe('同步成功')
    // Nothing of the first user may show while the phone is lent. What the other adds stays out of
    // the ledger, since compare looks at the first user's content alone.
    expect(phone.mapObjects.items.every(({ id }) => id.startsWith('other'))).toBe(true)
    expect(phone.trackSessions.items).toEqual([])
    await phone.signIn(this.user)
  }

  /** Twice each: by then both know of everything, and nothing is left to be said. */
  private async settle() {
    const { phones } = this.parts
    // In the order a, b, a, b: the first phone needs its second turn to get what the other has
    // sent after it. The ledger isn't told, as knowledge matters only for changes noted later.
    for (const phone of [...phones, ...phones]) expect(await phone.backup()).toBe('同步成功')
    const before = this.lastChange()
    for (const phone of phones) expect(await phone.backup()).toBe('同步成功')
    expect(this.lastChange()).toEqual(before)
  }

  /**
   * Each record that SyncRecords writes gets the highest change number plus one, so even a
   * needless rewrite shows here.
   */
  private lastChange() {
    const sql = 'SELECT max(change) AS change, count(*) AS count FROM sync_records WHERE user_id = ?'
    return this.parts.server.database.get(sql, this.user)
  }

  private compare() {
    const [a, b] = this.parts.phones.map(phone => this.contentOf(phone)) as [Content, Content]
    expect(a).toEqual(b)
    for (const subject of this.ledger.subjects) {
      const found = a[subject]
      // The ledger gives no last 'deleted' only for a folder that was never deleted, so the name
      // is checked just for those. For the others it is enough that both phones agree.
      if (subject.startsWith('folder')) {
        // One that was deleted while it was filled comes back as its filler knew it.
        if (
          found &&
          this.ledger.fate(subject).gone === false &&
          this.ledger.last(subject, 'deleted').length === 0
        )
          expect(this.ledger.last(subject, 'name')).toContain(found.name)
        continue
      }
      // If a deletes a record while b edits it unknown to a, the record must be there. If a may
      // have known of the edit after a broken exchange, both ends are allowed.
      const fate = this.ledger.fate(subject)
      expect(found ? fate.there : fate.gone, `${subject} ${found ? 'is there' : 'has gone'}`).toBe(true)
      if (!found) continue
      const photos = this.ledger.fieldsOf(subject).filter(field => field.startsWith(photoPrefix))
      // Photos from the ledger are added because one that was taken off is no longer among the
      // found fields, and has to be checked as 'gone'.
      for (const field of new Set([...Object.keys(found), ...photos]))
        expect(this.ledger.last(subject, field, 'gone'), `${field} of ${subject}`).toContain(
          found[field] ?? 'gone',
        )
    }
    // Whatever nobody has noted must be a default folder; anything else has come from nowhere or
    // from the other user.
    const strange = Object.keys(a).filter(id => !this.ledger.subjects.includes(id) && !a[id]!.isDefault)
    expect(strange).toEqual([])
  }

  private contentOf(phone: SimulatedPhone): Content {
    const content: Content = {}
    for (const folder of phone.listFolders())
      content[folder.id] = {
        name: folder.name,
        ...(phone.isDefaultFolder(folder.id) && { isDefault: 'yes' }),
      }
    // Has to run while the content holds nothing but folders: once the records are in it, the id
    // of a record would pass for a folder.
    for (const { id, folderId = '' } of [...phone.mapObjects.live, ...phone.listTracks()])
      expect(content, `${id} lies in a folder`).toHaveProperty([folderId])
    for (const list of phone.ownLists) {
      for (const record of list.live) content[record.id] = this.fieldsOf(phone, list, record)
      // Looks at all items and not just the live ones, so a deletion that was never told fails
      // too.
      expect(list.items.filter(({ syncMeta }) => syncMeta.syncState !== 'synced')).toEqual([])
    }
    expect(phone.waitingPhotos.items).toEqual([])
    return content
  }

  /** All that a record says, as texts, and each of its photos by itself. */
  private fieldsOf(phone: SimulatedPhone, list: AnyList, record: SyncedRecord): Record<string, string> {
    // A title becomes '"title12"', and a list of photos one entry for each, by its own name. The
    // order of photos is therefore not compared, nor whether an address is still the phone's own
    // or already the server's.
    const fields = Object.entries(ownFields(list, record)).flatMap(([name, value]) =>
      name === photosField(list.kind)
        ? (value as string[]).map(photo => [photoPrefix + this.nameOf(phone, photo), 'there'])
        : [[name, JSON.stringify(value)]],
    )
    return Object.fromEntries(fields)
  }
}

const photoPrefix = 'photo '
type Content = Record<string, Record<string, string>>
type AnyList = SimulatedPhone['ownLists'][number]

/** Those that mean something beside the record, or follow rules of their own. */
const ruled: Partial<Record<AnyList['kind'], readonly string[]>> = {
  track_session: ['pointCount', 'endAt'],
}

/** Without what the list itself notes of each record. */
function ownFields(list: AnyList, record: SyncedRecord): LooseRecord {
  // editRecord chooses among what is left, so a field that should not be edited at random has to
  // be taken out here or listed in ruled.
  const { id, remoteId, createdAt, updatedAt, deletedAt, syncMeta, ...own } = list.form.write(record)
  return own
}
