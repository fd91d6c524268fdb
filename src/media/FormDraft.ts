import { compareStructural, observableRef, reaction } from 'mobx'
import { makeModel } from '../base/model'
import { randomId } from '../base/randomId'
import { optional, text } from '../base/readers'
import { tellUnsaved } from '../common/popups/attempt'
import { logWarning } from '../platform/log'
import type { RecordList } from '../store/RecordList'
import { recordOwner } from '../store/recordOwner'
import { type RecordWrite, writeRecords } from '../store/writeRecords'
import { AttachedPhotos } from './AttachedPhotos'
import type { PhotoForm } from './choosePhotos'
import { referenceTo } from './picture'
import { type KindWithForm, photosOf, removePhoto, waitingPhotos } from './uploads/waitingPhotos'

interface DraftForm extends PhotoForm {
  /** Missing for a form without photos. */
  kind?: KindWithForm
}
const wordsOnly: DraftForm = { most: 0, sources: {} }

/** What every list of drafts stores beside the words. */
export const draftFields = { id: text, draftId: optional(text) }

interface Words {
  /** Of what the form is about. */
  id: string
  draftId?: string
}

/**
 * What the user writes to others. It stays on the phone until the server has it, whatever happens to the app: its
 * words in a list of drafts, its photos beside them, under the same id.
 */
export class FormDraft<T extends Words> {
  words: T
  readonly photos: AttachedPhotos
  /** The same each time that it is sent: when an answer was lost, the server changes what it has already got. */
  draftId: string
  private readonly owner = recordOwner()
  /** The user has been told that the phone can't store it. */
  private isTold = false

  private constructor(
    private readonly drafts: RecordList<T>,
    private readonly empty: T,
    private readonly form: DraftForm,
  ) {
    const { kind } = form
    this.words = drafts.get(empty.id) ?? empty
    this.draftId = this.words.draftId ?? randomId()
    const stored = kind ? photosOf(kind, empty.id) : []
    this.photos = new AttachedPhotos(
      form,
      stored.map(photo => referenceTo(photo.id)),
    )
    makeModel<this, 'empty' | 'form'>(this, { words: observableRef, empty: false, form: false })
    // Needs no end: it watches nothing but the draft itself, and goes from the memory with it.
    reaction(() => [this.words, ...this.photos.photos], this.keep)
  }

  /** Begins with what was left before, or empty when the phone cannot read that. */
  static async open<T extends Words>(drafts: RecordList<T>, empty: T, form = wordsOnly) {
    await Promise.all([drafts.load(), waitingPhotos.load()]).catch(() => undefined)
    return new FormDraft(drafts, empty, form)
  }

  change(words: Partial<T>) {
    this.words = { ...this.words, ...words }
  }

  /** Once the server has it. The form still shows what it did. */
  forget() {
    const { kind } = this.form
    this.draftId = randomId()
    this.store(write => {
      write.remove(this.drafts, this.empty.id)
      if (kind) for (const photo of photosOf(kind, this.empty.id)) removePhoto(write, photo.id)
    })
  }

  /** Leaves the form empty for what comes next. */
  clear() {
    this.forget()
    this.words = this.empty
    this.photos.clear()
  }

  private get isEmpty(): boolean {
    const fields = Object.keys(this.empty) as (keyof T)[]
    return (
      this.photos.photos.length === 0 &&
      fields.every(name => compareStructural(this.words[name], this.empty[name]))
    )
  }

  private keep() {
    const { drafts, words, isEmpty } = this
    const { id } = this.empty
    const { kind } = this.form
    // What is written into an empty form is something new.
    if (isEmpty) this.draftId = randomId()
    const { draftId } = this
    this.store(write => {
      if (isEmpty) write.remove(drafts, id)
      else write.put(drafts, { ...words, draftId })
      if (kind) this.photos.keep(write, { kind, recordId: id })
    })
  }

  private store(collect: (write: RecordWrite) => void) {
    // After another sign-in the phone's records are somebody else's.
    if (recordOwner() !== this.owner) return
    writeRecords(collect).catch(error => {
      logWarning('未能保存草稿', error)
      // Only once, as the next letter will fail, too.
      if (!this.isTold) tellUnsaved(error)
      this.isTold = true
    })
  }
}
