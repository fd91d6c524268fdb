/*
 * Plays a random but repeatable series of edits, exchanges and mishaps on simulated phones, then
 * checks that nothing was lost or made up. Whatever happens on a phone or the server is also told
 * to a ledger, which works out what has to be left in the end. After the last step the phones
 * exchange until nothing changes, and are then compared with one another and with the ledger. A
 * change that isn't noted, or is noted out of turn, can make that comparison fail.
 */
import { expect } from 'vitest'
import { dayMs } from '../../src/base/chinaTime'
import type { LooseRecord } from '../../src/base/readers'
import type { Owner } from '../../src/media/uploads/waitingPhotos'
import { fieldsInParts, photosField, type SyncKind } from '../../src/shared/syncKinds'
import type { SyncedRecord } from '../../src/store/SyncedList'
import type { ServerParts } from '../api'
import { Dice } from '../world/dice'
import { Ledger } from './Ledger.testing'
import { deliverLate, type SimulatedPhone, type Trouble } from './SimulatedPhone.testing'
import { type Backup, backupOf, putBack } from './userBackup.testing'

interface Parts {
  server: ServerParts
  /** The user changes things on the first two; the third one only pulls. */
  phones: readonly [SimulatedPhone, SimulatedPhone, SimulatedPhone]
  /** One that the image host takes. */
  photo: ArrayBuffer
  newUser(): number
  /** Without the times of edits, nobody can tell which of two came later. */
  isDated: boolean
  /** So many milliseconds go by on the phones and on the server. */
  wait(time: number): void
}

/**
 * A few days of somebody with three phones, of which one is lent to somebody else now and then, and of a server that
 * is put back to an earlier state.
 */
export class History {
  /**
   * All choices here are drawn from this, in a fixed order. One more draw anywhere gives an old
   * seed another story.
   */
  private readonly random: () => number
  private readonly ledger = new Ledger(3)
  private readonly user: number
  private readonly other: number
  private count = 0
  private backup?: Backup
  /**
   * From a photo's address on the server to its own name. Entries are never taken out, since a
   * server that was put back may not know them any more.
   */
  private readonly photoNames = new Map<string, string>()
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
    // Folders have to be there before the first step, because folderOn picks one without asking
    // whether there is any.
    for (const phone of this.parts.phones) {
      await phone.signIn(this.user)
      await phone.ensureDefaultFolders()
    }
    // Between 6 and 21 steps.
    const steps = 6 + this.below(16)
    for (let step = 0; step < steps; step++) {
      // Only the first two phones make changes, while any of the three may exchange. The rarer
      // events below are drawn one by one, so several can follow the same step.
      if (this.random() < 0.65) await this.change(this.below(2))
      else await this.exchange(this.below(3))
      if (this.random() < 0.1) await this.deliverLate()
      if (this.random() < 0.05) this.rest()
      if (this.random() < 0.1) this.backUpServer()
      if (this.random() < 0.05) this.putServerBack()
    }
    await this.settle()
    await this.compare()
  }

  /** What a phone has sent and given up reaches the server all the same. */
  private async deliverLate() {
    // This calls the imported function, not the method itself.
    const count = await deliverLate()
    if (count > 0) this.story.push(`${count} late requests arrive`)
  }

  private backUpServer() {
    this.backup = backupOf(this.parts.server.database, this.user)
    // The ledger copies its cloud at the same moment as the backup is made, so that both can go
    // back to the same state.
    this.ledger.copyCloud()
    this.story.push('the server is backed up')
  }

  private putServerBack() {
    if (!this.backup || !this.parts.isDated) return
    // This has to come before the server is put back: afterwards it may no longer know the photos
    // sent since the backup.
    this.learnNames()
    putBack(this.parts.server, this.user, this.backup)
    this.ledger.putCopyBack()
    this.story.push('the server is put back to its last backup')
  }

  /** Longer than anybody keeps what he thinks is no longer needed. */
  private rest() {
    this.parts.wait(35 * dayMs)
    // What was deleted since an older one, all phones have forgotten by now.
    this.backup = undefined
    this.story.push('five weeks go by')
  }

  private below = (limit: number) => Math.floor(this.random() * limit)
  private pick<T>(from: readonly T[]): T | undefined {
    // An empty list gives undefined, as below(0) is 0 and nothing lies there.
    return from[this.below(from.length)]
  }

  private tell(phone: number, text: string) {
    this.story.push(`${'abc'[phone]}: ${text}`)
  }

  /**
   * The count also goes into new field values and only ever rises, so no name comes twice in a
   * history. With seed 7 and a count of 4, the next photo is "photo7-5".
   */
  private name = (word: string) => `${word}${this.seed}-${++this.count}`

  private async change(index: number) {
    const phone = this.parts.phones[index]!
    // How often a method stands in the list is its weight: of 19 entries, 6 are editRecord and 1
    // is deleteRecord.
    const changes = [
      ...Array<typeof this.addRecord>(3).fill(this.addRecord),
      ...Array<typeof this.addRecord>(6).fill(this.editRecord),
      ...[
        this.changeLook,
        this.changeLook,
        this.deleteRecord,
        this.changePhotos,
        this.changePhotos,
        this.changeFolder,
        this.changeFolder,
      ],
      ...[this.addTrack, this.addTrack, this.moveTrack],
    ]
    // The methods were put into the list without their object, so it has to be given back to them
    // here.
    await this.pick(changes)!.call(this, phone, index)
  }

  /** Tracks are recorded, all others are filled in. */
  private async addRecord(phone: SimulatedPhone, index: number) {
    const list = this.pick(phone.ownLists.filter(({ kind }) => kind !== 'track_session'))!
    const id = this.name(list.kind)
    const record = list.form.read({ id, folderId: this.folderOn(phone), title: id })
    if (!record) throw new Error(`${list.kind} can't be read without all of its fields: give them fallbacks`)
    const { syncMeta: _, ...blank } = record
    const field = photosField(list.kind)
    const photos = field && this.random() < 0.3 ? [this.name('photo')] : []
    const references = photos.map(phone.referenceTo)
    // The photo is added with the write of its record, and its reference already stands in the
    // record's field.
    const added = await list.add({ ...blank, ...(field && { [field]: references }) }, write => {
      for (const photo of photos) this.addPhoto(phone, write, photo, { kind: list.kind, recordId: id })
    })
    // Noted is the record as the list returned it, so fields filled in by fallbacks count too.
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
    // A field with parts is noted part by part, which a single new value here wouldn't fit.
    const fields = Object.keys(ownFields(list, record)).filter(
      name => !fieldsInParts(list.kind).includes(name) && !ruled[list.kind]?.includes(name),
    )
    const mayMiss = fields.filter(name => list.mayMiss.includes(name))
    const field = this.pick(this.random() < 0.4 && mayMiss.length > 0 ? mayMiss : fields)!
    const number = ++this.count
    // A folder has to be one that exists. Other fields are offered a text, a number, true and
    // nothing, whatever their type.
    const values =
      field === 'folderId' ? [this.folderOn(phone)] : [`${field}${number}`, number, true, undefined]
    const written = list.form.write(record)
    // Only values that the form reads back unchanged, and that differ from the present one, are
    // left. For a title with number 8, a form that takes nothing but texts keeps "title8" and
    // drops 8 and true.
    const changes = values.flatMap((value): LooseRecord[] => {
      const read = list.form.read({ ...written, [field]: value ?? null }) as LooseRecord | undefined
      const isNew = (record as object as LooseRecord)[field] !== value
      return read && read[field] === value && isNew ? [{ [field]: value }] : []
    })
    const change = this.pick(changes)
    if (!change) return
    const changed = await list.change(id, change)
    // The text comes from fieldsOf, as it does in contentOf, so that the two can be compared in
    // the end.
    this.ledger.note(index, id, { [field]: this.fieldsOf(phone, list, changed!)[field]! })
    this.tell(index, `gives ${id} the ${field} ${change[field]}`)
  }

  /** One part of a field that has several. */
  private async changeLook(phone: SimulatedPhone, index: number) {
    const record = this.pick(phone.mapObjects.live)
    if (!record) return
    const { id, style, tagIds } = record
    const name = this.pick(['color', 'icon', 'tag'])!
    const value = `${++this.count}`
    // A new tag takes the place of the first: 4 and 9 become 9 and 12, noted as "tagIds.4" gone
    // and "tagIds.12" there.
    if (name === 'tag') await phone.mapObjects.change(id, { tagIds: [...tagIds.slice(1), value] })
    else await phone.mapObjects.change(id, { style: { ...style, [name]: value } })
    const gone = name === 'tag' && tagIds[0] !== undefined && { [`tagIds.${tagIds[0]}`]: 'gone' }
    const field = name === 'tag' ? `tagIds.${value}` : `style.${name}`
    // Parts are noted as bare texts, the way fieldsOf gives them, whereas whole fields are JSON.
    this.ledger.note(index, id, { ...gone, [field]: name === 'tag' ? 'there' : value })
    this.tell(index, `gives ${id} the ${name} ${value}`)
  }

  private async deleteRecord(phone: SimulatedPhone, index: number) {
    const list = this.pick(phone.ownLists)!
    const record = this.pick(list.live)
    if (!record) return
    if (list.kind === 'track_session') await phone.discardTrack(record.id)
    else await list.delete(record.id)
    this.ledger.noteDeletion(index, record.id)
    this.tell(index, `deletes ${record.id}`)
  }

  private async changePhotos(phone: SimulatedPhone, index: number) {
    const list = this.pick(phone.ownLists.filter(({ kind }) => photosField(kind)))!
    const field = photosField(list.kind)!
    const record = this.pick(list.live)
    if (!record) return
    const { id } = record
    const photos = (record as object as Record<string, string[]>)[field]!
    // A record without photos always gets one; otherwise it is even odds between adding one and
    // taking the first away.
    const removed = photos.length > 0 && this.random() < 0.5 ? photos[0] : undefined
    const added = removed ? undefined : this.name('photo')
    const next = added ? [...photos, phone.referenceTo(added)] : photos.slice(1)
    await list.change(id, { [field]: next }, write => {
      if (added) this.addPhoto(phone, write, added, { kind: list.kind, recordId: id })
      // A photo that still waits on the phone is removed in the same write as its reference.
      const waiting = removed && phone.waitingPhotoOf(removed)
      if (waiting) phone.removePhoto(write, waiting)
    })
    const changed = added ?? (removed && this.nameOf(phone, removed))
    if (changed) this.ledger.note(index, id, { [photoPrefix + changed]: added ? 'there' : 'gone' })
    this.tell(index, `${added ? `adds ${added} to` : 'takes a photo off'} ${id}`)
  }

  /** A photo's own name, wherever it lies. */
  private nameOf(phone: SimulatedPhone, reference: string): string {
    // A photo is referred to differently while it waits and once it is uploaded. The ledger needs
    // one name for both, from the phone or else from the server.
    return phone.waitingPhotoOf(reference) ?? this.uploadAt(reference)
  }

  private uploadAt(address: string): string {
    this.learnNames()
    return this.photoNames.get(address) ?? `unknown ${address}`
  }

  /** A server that is put back forgets some photos, until their phone sends them again. */
  private learnNames() {
    const sql = "SELECT '/files/' || name AS address, upload_id AS id FROM picture_notes WHERE user_id = ?"
    const photos = this.parts.server.database.all<{ address: string; id: string }>(sql, this.user)
    for (const { address, id } of photos) this.photoNames.set(address, id)
  }

  private async changeFolder(phone: SimulatedPhone, index: number) {
    const folder = this.pick(phone.listFolders())!
    const contents = [...phone.mapObjects.live, ...phone.listTracks()].filter(
      ({ folderId }) => folderId === folder.id,
    )
    const isLeaf = phone.listFolders().every(({ parentFolderId }) => parentFolderId !== folder.id)
    const name = this.name('folder')
    if (this.random() < 0.4) {
      const { id } = await phone.createFolder(name, this.random() < 0.5 ? folder.id : undefined)
      this.ledger.note(index, id, { name })
      this.tell(index, `makes folder ${id} ${name}`)
    } else if (contents.length === 0 && isLeaf && !phone.isDefaultFolder(folder.id)) {
      // Only a folder that is empty on this phone, has none below it and isn't a default one is
      // deleted. Any other is renamed.
      await phone.mapFolders.delete(folder.id)
      this.ledger.noteDeletion(index, folder.id)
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
    // Moving a track to where it already lies changes nothing, so there is nothing to note.
    if (!track || track.folderId === folderId) return
    await phone.moveTrack(track.id, folderId)
    // JSON, because fieldsOf gives whole fields that way.
    this.ledger.note(index, track.id, { folderId: JSON.stringify(folderId) })
    this.tell(index, `moves ${track.id} to ${folderId}`)
  }

  private async exchange(index: number) {
    const phone = this.parts.phones[index]!
    // The third phone only pulls; the first two send in three of four exchanges.
    const kind = this.random() < 0.75 && index < 2 ? 'backupToCloud' : 'pullFromCloud'
    const sent = kind === 'backupToCloud'
    // For the first two phones, 40% go undisturbed, 30% lose something, 20% meet an edit and 10% a
    // change of user. The third makes no edits, so its share of user changes is 30%.
    const luck = this.random()
    const step = 1 + this.below(this.random() < 0.5 ? 6 : 30)
    if (luck < 0.4) {
      const result = await (sent ? phone.backup() : phone.pull())
      this.tell(index, `${kind}: ${result}`)
      this.ledger.exchanged(index, { sent, whole: true })
      expect(result).toBe(sent ? '同步成功' : '下拉成功')
    } else if (luck < 0.7) {
      const trouble: Trouble = { step, kind: this.pick(['question', 'late', 'answer', 'end'] as const)! }
      const result = await phone.disturbed(kind, trouble)
      this.tell(index, `${kind} with ${trouble.kind} lost at ${step}: ${result}`)
      // Something was lost on the way, so the result isn't checked, and the ledger is told that
      // perhaps not everything came over.
      this.ledger.exchanged(index, { sent, whole: false })
    } else if (luck < 0.9 && index < 2) {
      this.tell(index, `${kind}, and meanwhile at ${step}:`)
      // Noted before and after the edit: what was exchanged by then doesn't include the edit, what
      // follows may.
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
    await phone.signIn(this.other)
    const { syncMeta: _, ...blank } = phone.readMapObject({ id: this.name('other') })!
    await phone.mapObjects.add(blank)
    expect(await phone.backup()).toBe('同步成功')
    // Names given to the other user's records start with "other", so anything left over from the
    // first user would show. None of this goes into the ledger, which follows the first user
    // alone.
    expect(phone.mapObjects.items.every(({ id }) => id.startsWith('other'))).toBe(true)
    expect(phone.trackSessions.items).toEqual([])
    await phone.signIn(this.user)
  }

  /** Twice each: by then both know of everything, and nothing is left to be said. */
  private async settle() {
    // Late requests must be in before the last rounds, or they could still change the server after
    // the phones agree.
    await this.deliverLate()
    const [a, b, c] = this.parts.phones
    for (const phone of [a, b, a, b]) expect(await phone.backup()).toBe('同步成功')
    // One more backup of both phones must leave the highest change number and the count of records
    // as they are.
    const before = this.lastChange()
    for (const phone of [a, b]) expect(await phone.backup()).toBe('同步成功')
    expect(this.lastChange()).toEqual(before)
    // The third phone comes last, since it can only fetch what the others have brought.
    expect(await c.pull()).toBe('下拉成功')
  }

  private lastChange() {
    const sql = 'SELECT max(change) AS change, count(*) AS count FROM sync_records WHERE user_id = ?'
    return this.parts.server.database.get(sql, this.user)
  }

  private async compare() {
    const { phones } = this.parts
    // The third phone is left out, as it has nothing to send. On the others deleted records count
    // too, so their deletion must have been sent.
    for (const { ownLists, waitingPhotos } of phones.slice(0, 2)) {
      const records = ownLists.flatMap(({ items }) => items)
      expect(records.filter(({ syncMeta }) => syncMeta.syncState !== 'synced')).toEqual([])
      expect(waitingPhotos.items.filter(({ address, sent }) => !address || !sent)).toEqual([])
    }
    for (const { id, attachments } of phones[0].mapObjects.live)
      if (!this.ledger.wasDeleted(id))
        expect(attachments.filter(photo => !this.parts.server.pictures.has(photo))).toEqual([])
    const [found, ...others] = await Promise.all(phones.map(phone => this.contentOf(phone)))
    // Once the phones agree, it is enough to hold the first one's content against the ledger.
    for (const other of others) expect(other).toEqual(found)
    for (const subject of this.ledger.subjects) this.compareWithLedger(subject, found![subject])
    // Whatever the ledger never heard of must be a default folder, since those are made without a
    // note.
    const strange = Object.keys(found!).filter(id => !this.ledger.subjects.includes(id))
    expect(strange.filter(id => !phones[0].isDefaultFolder(id))).toEqual([])
  }

  private compareWithLedger(subject: string, found?: Record<string, string>) {
    const { there, gone } = this.ledger.fate(subject)
    if (!found) return expect(gone, `${subject} has gone`).toBe(true)
    expect(there, `${subject} is there`).toBe(true)
    // Without dates the winner of two edits can't be foretold. That the phones agree was checked
    // before.
    if (!this.parts.isDated) return
    const last = this.ledger.fieldsOf(subject)
    // Fields of both sides are gone through, so one too many on the phone fails as well as one
    // that was lost.
    for (const field of Object.keys({ ...last, ...found })) {
      // With its record a phone throws a photo away, also when the record comes back.
      if (field.startsWith(photoPrefix) && !found[field] && this.ledger.wasDeleted(subject)) continue
      expect(found[field] ?? 'gone', `${field} of ${subject}`).toBe(last[field] ?? 'gone')
    }
  }

  private async contentOf(phone: SimulatedPhone): Promise<Content> {
    const content: Content = {}
    for (const { id, name } of phone.listFolders()) content[id] = { name }
    for (const list of phone.ownLists)
      for (const record of list.live) content[record.id] = this.fieldsOf(phone, list, record)
    // A track's record alone isn't enough: as many points as it claims must have come over with
    // it.
    for (const { id, pointCount } of phone.listTracks())
      expect(await phone.loadTrackPoints(id), `points of ${id}`).toHaveLength(pointCount)
    return content
  }

  /** All that a record says, as texts, with each part of a field and each photo by itself. */
  private fieldsOf(phone: SimulatedPhone, list: AnyList, record: SyncedRecord): Record<string, string> {
    // A title A becomes "title" with the quoted text, a tag 4 becomes "tagIds.4" with "there", and
    // a style's color 3 becomes "style.color" with 3.
    const fields = Object.entries(ownFields(list, record)).flatMap(([name, value]) => {
      if (name === photosField(list.kind))
        return (value as string[]).map(photo => [photoPrefix + this.nameOf(phone, photo), 'there'])
      if (!fieldsInParts(list.kind).includes(name)) return [[name, JSON.stringify(value)]]
      // Entries of an array become keys, so their order plays no part in the comparison.
      return Array.isArray(value)
        ? value.map(entry => [`${name}.${entry}`, 'there'])
        : Object.entries(value as object).map(([part, inside]) => [`${name}.${part}`, inside])
    })
    return Object.fromEntries(fields)
  }
}

/**
 * The blank at the end keeps field names that merely begin with "photo" from being taken for one.
 */
const photoPrefix = 'photo '
/**
 * From a record's id to its fields and their texts.
 */
type Content = Record<string, Record<string, string>>
type AnyList = SimulatedPhone['ownLists'][number]

/** Those that mean something beside the record, or follow rules of their own. */
const ruled: Partial<Record<AnyList['kind'], readonly string[]>> = {
  track_session: ['pointCount', 'endAt'],
}

/** Without what the list itself notes of each record. */
function ownFields(list: AnyList, record: SyncedRecord): LooseRecord {
  // Whatever isn't named here can be edited at random and is compared between phones, so a new
  // field of the list's own notes has to be added.
  const { id, remoteId, createdAt, updatedAt, deletedAt, syncMeta, ...own } = list.form.write(record)
  return own
}
