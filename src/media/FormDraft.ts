import { reaction } from 'mobx'
import { logWarning } from '../platform/log'
import type { RecordList } from '../store/RecordList'
import { recordOwner } from '../store/recordOwner'
import { type RecordWrite, writeRecords } from '../store/writeRecords'
import { AttachedPhotos } from './AttachedPhotos'
import type { PhotoForm } from './attachPhotos'
import { referenceTo } from './picture'
import { photosFor, removePhoto, waitingPhotos } from './uploads/waitingPhotos'

/**
 * What the user writes to others. It stays on the phone until the server has it, whatever happens to the app: its
 * words in a list of drafts, its photos beside them, under the same id.
 */
export class FormDraft<T extends { id: string }> {
  readonly photos: AttachedPhotos
  private readonly owner = recordOwner()

  private constructor(
    private readonly drafts: RecordList<T>,
    private readonly form: PhotoForm,
    private readonly id: string,
  ) {
    this.photos = new AttachedPhotos(
      form,
      photosFor(form, id).map(photo => referenceTo(photo.id)),
    )
    // Only its own photos hold this, so that it ends with them. They go with the form: their kind has no taker.
    reaction(
      () => [...this.photos.photos],
      () => this.store(write => this.photos.keep(write, { kind: form, recordId: id })),
    )
  }

  /** Begins with what an earlier try has left; a phone that cannot read that begins anew. */
  static async open<T extends { id: string }>(drafts: RecordList<T>, form: PhotoForm, id: string) {
    await Promise.all([drafts.load(), waitingPhotos.load()]).catch(() => undefined)
    return new FormDraft(drafts, form, id)
  }

  get words(): T | undefined {
    return this.drafts.get(this.id)
  }

  /** Nothing stands for an empty form. */
  keep(words?: T) {
    this.store(write => (words ? write.put(this.drafts, words) : write.remove(this.drafts, this.id)))
  }

  /** The server has it; what the form shows stays. */
  forget() {
    this.store(write => {
      write.remove(this.drafts, this.id)
      for (const photo of photosFor(this.form, this.id)) removePhoto(write, photo.id)
    })
  }

  private store(collect: (write: RecordWrite) => void) {
    // After another sign-in the phone's records are somebody else's.
    if (recordOwner() !== this.owner) return
    writeRecords(collect).catch(error => logWarning('未能保存草稿', error))
  }
}
