import { observableShallow, runInAction, when } from 'mobx'
import { makeModel } from '../base/model'
import { OneAtATime } from '../common/loading/OneAtATime'
import { showToast } from '../common/popups/toast'
import { ApiException, ImageHostException, isUnreached } from '../net/errors'
import { uploadFile } from '../net/upload'
import { entriesWithEdits } from '../store/withEdits'
import type { RecordWrite } from '../store/writeRecords'
import { choosePhotos, type PhotoForm } from './choosePhotos'
import type { PhotoInfo } from './photoInfo'
import { type Picture, referenceTo, waitingPhotoOf, webAddressOf } from './picture'
import { PhotoLostError, uploadPhoto } from './uploads/uploadPhotos'
import { addPhoto, type Owner, removePhoto, waitingPhotos } from './uploads/waitingPhotos'

/** An address or a reference if the record has the photo already; a new one is here with its file. */
type AttachedPhoto = string | PhotoInfo

/** The photos of a form, until it is saved or left. */
export class AttachedPhotos {
  photos: AttachedPhoto[]
  /** Whether the latest look into the album or through the camera has brought any. */
  private chosen = false
  readonly adding = new OneAtATime()
  /** The addresses of photos that have gone up from this form, by their references. */
  private readonly uploaded = new Map<string, string>()
  /** Ids of photos that were taken off. The phone may still keep them for the record. */
  private readonly removed: Set<string>

  constructor(
    private readonly form: PhotoForm,
    private readonly stored: readonly string[] = [],
    /** Those that were in the form when the system ended the app. */
    begun = stored,
  ) {
    this.photos = [...begun]
    const takenOff = stored.filter(photo => !begun.includes(photo))
    this.removed = new Set(takenOff.flatMap(photo => waitingPhotoOf(photo) ?? []))
    makeModel<this, 'form' | 'stored' | 'removed'>(this, {
      photos: observableShallow,
      removed: false,
      form: false,
      stored: false,
    })
  }

  /** So many photos may be in the form. */
  get most(): number {
    return this.form.most
  }

  get room(): number {
    return this.most - this.photos.length
  }

  get pictures(): Picture[] {
    return this.photos.map(photo => (typeof photo === 'string' ? photo : photo.file))
  }

  keyOf(index: number): string {
    const photo = this.photos[index]
    return typeof photo === 'string' ? photo : (photo?.id ?? '')
  }

  get changed(): boolean {
    return this.photos.length !== this.stored.length || this.photos.some((each, i) => each !== this.stored[i])
  }

  add() {
    return this.choose(this.room)
  }

  /** Lets the user choose others in place of these, which stay if he chooses none. */
  async exchange(references: readonly string[]) {
    const count = this.photos.length
    await this.choose(this.room + references.length)
    if (this.photos.length > count)
      for (const reference of references) this.remove(this.references.indexOf(reference))
  }

  private async choose(most: number) {
    const { sources, full = `最多上传${this.most}张图片` } = this.form
    if (most <= 0) return showToast(full)
    const end = this.photos.length + most
    await this.adding.run(async () => {
      this.chosen = false
      for await (const photo of choosePhotos(sources, most, this.haveChosen)) {
        if (this.photos.length >= end) return showToast(full)
        this.addOnce(photo)
      }
    })
  }

  private haveChosen() {
    this.chosen = true
  }

  /** Chosen photos are on their way into the form. */
  get preparing(): boolean {
    return this.adding.busy && this.chosen
  }

  /** Waits for photos that were chosen last and are still being read. */
  async allRead() {
    await when(() => !this.adding.busy)
  }

  /** For a form that has a single picture. */
  replaceBy(photo: PhotoInfo) {
    this.photos = [photo]
  }

  remove(index: number) {
    const [id] = this.photos.splice(index, 1).map(photo => waitingPhotoOf(referenceOf(photo)))
    if (id) this.removed.add(id)
  }

  /** Leaves the form empty for the next record. */
  clear() {
    this.photos = []
    this.removed.clear()
  }

  /** How many are on the image host by now. */
  get uploadedCount(): number {
    return this.photos.filter(photo => this.addressOf(photo) !== undefined).length
  }

  /** What stands for each photo in the record. */
  get references(): string[] {
    return this.photos.map(photo => this.named(referenceOf(photo)))
  }

  /** The photos of a record with what was added and taken off here, as another phone may have changed them meanwhile. */
  changesTo(present: readonly string[]): string[] {
    return entriesWithEdits(present, this.stored.map(this.named), this.references)
  }

  /** A backup sends the photos of records, perhaps while the form is open. */
  private named(reference: string): string {
    const { sent } = waitingPhotos.get(waitingPhotoOf(reference) ?? '') ?? {}
    return this.uploaded.get(reference) ?? sent?.as ?? reference
  }

  /**
   * Puts the photos on the image host, for a form that goes there at once, and gives their addresses. Another try
   * sends only those that are missing.
   */
  async upload(signal: AbortSignal): Promise<string[]> {
    const addresses: string[] = []
    for (const photo of [...this.photos])
      addresses.push(this.addressOf(photo) ?? (await this.send(photo, signal).catch(inWords)))
    return addresses
  }

  /**
   * Stores the new photos and forgets what was taken off, in the same step as the record that shows them. Photos that
   * a draft has kept become the record's.
   */
  keep(write: RecordWrite, owner: Owner) {
    this.keepNew(write, owner)
    for (const photo of this.photos) {
      const waiting = waitingPhotos.get(waitingPhotoOf(referenceOf(photo)) ?? '')
      const isOwn = waiting?.kind === owner.kind && waiting.recordId === owner.recordId
      if (waiting && !isOwn) write.update(waitingPhotos, waiting.id, present => ({ ...present, ...owner }))
    }
    for (const id of this.removed) removePhoto(write, id)
  }

  /** For a draft: what was taken off is still the record's. */
  keepNew(write: RecordWrite, owner: Owner) {
    for (const photo of this.photos)
      if (typeof photo !== 'string' && !waitingPhotos.get(photo.id))
        addPhoto(write, photo.bytes, { ...owner, id: photo.id, hash: photo.hash })
  }

  private addressOf(photo: AttachedPhoto): string | undefined {
    const reference = referenceOf(photo)
    return this.uploaded.get(reference) ?? webAddressOf(reference)
  }

  /** The phone keeps the address of a draft's photo; that of another form's photo is known only here. */
  private async send(photo: AttachedPhoto, signal: AbortSignal): Promise<string> {
    const reference = referenceOf(photo)
    const waiting = waitingPhotos.get(waitingPhotoOf(reference) ?? '')
    if (waiting) return uploadPhoto(waiting, signal)
    if (typeof photo === 'string') throw new PhotoLostError()
    const address = await uploadFile(photo.file, 'users', { uploadId: photo.id, signal })
    runInAction(() => this.uploaded.set(reference, address))
    return address
  }

  /** The same photo, chosen twice, counts once. */
  private addOnce(photo: PhotoInfo) {
    const { hash } = photo
    if (!hash || !this.photos.some(each => hashOf(each) === hash)) this.photos.push(photo)
  }
}

/** Unknown of photos that are only on the web. */
const hashOf = (photo: AttachedPhoto) =>
  typeof photo === 'string' ? waitingPhotos.get(waitingPhotoOf(photo) ?? '')?.hash : photo.hash

/** For the user, without status codes and names of fields. */
function inWords(error: unknown): never {
  const isRefused = error instanceof ImageHostException
  if (isRefused && error.detail !== error.message) throw new Error(error.detail)
  throw isRefused || (error instanceof ApiException && isUnreached(error))
    ? new Error('图片上传失败，请重试')
    : error
}

const referenceOf = (photo: AttachedPhoto): string =>
  typeof photo === 'string' ? photo : referenceTo(photo.id)
