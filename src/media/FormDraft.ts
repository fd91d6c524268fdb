import { reaction } from 'mobx'
import { logWarning } from '../platform/log'
import type { RecordList } from '../store/RecordList'
import { recordOwner } from '../store/recordOwner'
import { type RecordWrite, writeRecords } from '../store/writeRecords'
import { AttachedPhotos } from './AttachedPhotos'
import type { PhotoForm } from './choosePhotos'
import { referenceTo } from './picture'
import { type KindWithForm, photosOf, removePhoto, waitingPhotos } from './uploads/waitingPhotos'

interface DraftForm extends PhotoForm {
  kind: KindWithForm
}

/**
 * What the user writes to others. It stays on the phone until the server has it, whatever happens to the app: its
 * words in a list of drafts, its photos beside them, under the same id.
 */
export class FormDraft<T extends { id: string }> {
  readonly photos: AttachedPhotos
  private readonly owner = recordOwner()

  private constructor(
    private readonly drafts: RecordList<T>,
    private readonly form: DraftForm,
    private readonly id: string,
  ) {
    const { kind } = form
    this.photos = new AttachedPhotos(
      form,
      photosOf(kind, id).map(photo => referenceTo(photo.id)),
    )
    // Needs no end: it watches nothing but the photos, and goes from the memory with them.
    reaction(
      () => [...this.photos.photos],
      () => this.store(write => this.photos.keep(write, { kind, recordId: id })),
    )
  }

  /** Begins with what was left before, or empty when the phone cannot read that. */
  static async open<T extends { id: string }>(drafts: RecordList<T>, form: DraftForm, id: string) {
    await Promise.all([drafts.load(), waitingPhotos.load()]).catch(() => undefined)
    return new FormDraft(drafts, form, id)
  }

  get words(): T | undefined {
    return this.drafts.get(this.id)
  }

  /** Without words, the draft is removed; its photos stay. */
  keep(words?: T) {
    this.store(write => (words ? write.put(this.drafts, words) : write.remove(this.drafts, this.id)))
  }

  /** Once the server has it. The form still shows what it did. */
  forget() {
    this.store(write => {
      write.remove(this.drafts, this.id)
      for (const photo of photosOf(this.form.kind, this.id)) removePhoto(write, photo.id)
    })
  }

  private store(collect: (write: RecordWrite) => void) {
    // After another sign-in the phone's records are somebody else's.
    if (recordOwner() !== this.owner) return
    writeRecords(collect).catch(error => logWarning('未能保存草稿', error))
  }
}
