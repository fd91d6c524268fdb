import { observableShallow } from 'mobx'
import { OneAtATime } from '../common/loading/oneAtATime'
import { makeModel } from '../common/model'
import { showToast } from '../common/popups/toast'
import { uploadFile } from '../net/upload'
import type { RecordWrite } from '../store/writeRecords'
import { choosePhotos, type PhotoForm, photoForms } from './attachPhotos'
import type { PhotoInfo } from './photoInfo'
import { type Picture, presentReference, referenceTo, waitingPhotoOf } from './picture'
import { addPhoto, type Owner, removePhoto } from './uploads/waitingPhotos'

/** By its address or reference once the record has it, in hand until then. */
export type AttachedPhoto = string | PhotoInfo

/** The photos of a form, until it is saved or left. */
export class AttachedPhotos {
  photos: AttachedPhoto[]
  readonly adding = new OneAtATime()
  private readonly uploaded = new Map<string, string>()

  constructor(
    private readonly form: PhotoForm,
    private readonly stored: readonly string[] = [],
  ) {
    this.photos = [...stored]
    makeModel<this, 'form' | 'stored' | 'uploaded'>(this, {
      photos: observableShallow,
      adding: false,
      uploaded: false,
      form: false,
      stored: false,
    })
  }

  get room(): number {
    return photoForms[this.form].limit - this.photos.length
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

  async add() {
    const { full } = photoForms[this.form]
    if (this.room <= 0) return showToast(full)
    await this.adding.run(async () => {
      for await (const photo of choosePhotos(this.form, this.room)) {
        if (this.room <= 0) return showToast(full)
        this.take(photo)
      }
    })
  }

  remove(index: number) {
    this.photos.splice(index, 1)
  }

  /** What stands for each photo in the record. */
  get references(): string[] {
    return this.photos.map(photo =>
      typeof photo === 'string' ? presentReference(photo) : referenceTo(photo.id),
    )
  }

  /**
   * Puts the photos on the image host, for a form that goes there at once, and gives their addresses. Another try
   * sends only those that are missing.
   */
  async upload(signal: AbortSignal): Promise<string[]> {
    const addresses: string[] = []
    for (const photo of [...this.photos]) {
      addresses.push(typeof photo === 'string' ? photo : await this.addressOf(photo, signal))
    }
    return addresses
  }

  /** Sends the new photos on their way and forgets what was taken off, in the same step as the record is stored. */
  keep(write: RecordWrite, owner: Owner) {
    for (const photo of this.photos)
      if (typeof photo !== 'string') addPhoto(write, photo.file, { ...owner, id: photo.id })
    for (const reference of this.stored) {
      const waiting = waitingPhotoOf(reference)
      if (waiting && !this.photos.includes(reference)) removePhoto(write, waiting)
    }
  }

  private async addressOf({ id, file }: PhotoInfo, signal: AbortSignal): Promise<string> {
    const address = this.uploaded.get(id) ?? (await uploadFile(file, 'users', { uploadId: id, signal }))
    this.uploaded.set(id, address)
    return address
  }

  /** The same photo, chosen twice, counts once. */
  private take(photo: PhotoInfo) {
    const known = this.photos.some(
      each =>
        typeof each !== 'string' &&
        each.file.size === photo.file.size &&
        each.takenAt.getTime() === photo.takenAt.getTime(),
    )
    if (!known) this.photos.push(photo)
  }
}
