import { observableShallow, runInAction } from 'mobx'
import { makeModel } from '../base/model'
import { OneAtATime } from '../common/loading/OneAtATime'
import { showToast } from '../common/popups/toast'
import { uploadFile } from '../net/upload'
import type { RecordWrite } from '../store/writeRecords'
import { choosePhotos, type PhotoForm, photoForms } from './attachPhotos'
import type { PhotoInfo } from './photoInfo'
import { type Picture, presentReference, referenceTo, waitingPhotoOf } from './picture'
import { uploadProgress } from './uploads/uploadProgress'
import { addPhoto, fileOfPhoto, type Owner, removePhoto, waitingPhotos } from './uploads/waitingPhotos'

/** By its address or reference once the record has it, in hand until then. */
type AttachedPhoto = string | PhotoInfo

/** The photos of a form, until it is saved or left. */
export class AttachedPhotos {
  photos: AttachedPhoto[]
  readonly adding = new OneAtATime()
  private readonly uploaded = new Map<string, string>()
  /** Ids of what may wait on the phone and is no longer wanted. */
  private readonly takenOff = new Set<string>()

  constructor(
    private readonly form: PhotoForm,
    private readonly stored: readonly string[] = [],
  ) {
    this.photos = [...stored]
    makeModel<this, 'form' | 'stored' | 'takenOff'>(this, {
      photos: observableShallow,
      adding: false,
      takenOff: false,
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
    const [id] = this.photos.splice(index, 1).map(idOnPhone)
    if (id) this.takenOff.add(id)
  }

  /** Leaves the form empty for the next record. */
  clear() {
    while (this.photos.length > 0) this.remove(0)
  }

  /** How many the image host has by now. */
  get uploadedCount(): number {
    const isUp = (id: string | undefined) => id === undefined || this.uploaded.has(id)
    return this.photos.filter(photo => isUp(idOnPhone(photo))).length
  }

  /** What stands for each photo in the record. */
  get references(): string[] {
    return this.photos.map(photo =>
      presentReference(typeof photo === 'string' ? photo : referenceTo(photo.id)),
    )
  }

  /**
   * Puts the photos on the image host, for a form that goes there at once, and gives their addresses. Another try
   * sends only those that are missing.
   */
  async upload(signal: AbortSignal): Promise<string[]> {
    const addresses: string[] = []
    for (const photo of [...this.photos]) addresses.push(await this.addressOf(photo, signal))
    return addresses
  }

  /**
   * Stores the new photos and forgets what was taken off, in the same step as the record that shows them. They go
   * on their way where the app has a taker for their kind.
   */
  keep(write: RecordWrite, owner: Owner) {
    for (const photo of this.photos)
      if (typeof photo !== 'string' && !waitingPhotos.get(photo.id) && !uploadProgress.addressOf(photo.id))
        addPhoto(write, photo.file, { ...owner, id: photo.id })
    for (const id of this.takenOff) removePhoto(write, id)
  }

  private async addressOf(photo: AttachedPhoto, signal: AbortSignal): Promise<string> {
    const id = idOnPhone(photo)
    if (id === undefined) return presentReference(photo as string)
    const known = this.uploaded.get(id)
    if (known) return known
    const file = typeof photo === 'string' ? await fileOfPhoto(id) : photo.file
    if (!file) throw new Error('有图片已不在手机上，请移除后重试')
    const address = await uploadFile(file, 'users', { uploadId: id, signal })
    runInAction(() => this.uploaded.set(id, address))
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

/** Nothing for a photo that has an address. */
const idOnPhone = (photo: AttachedPhoto): string | undefined =>
  typeof photo === 'string' ? waitingPhotoOf(presentReference(photo)) : photo.id
