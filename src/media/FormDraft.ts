import { compareStructural, observableRef, reaction, when } from 'mobx'
import { makeModel } from '../base/model'
import { randomId } from '../base/randomId'
import { type LooseRecord, listOf, optional, text, wholeNumber } from '../base/readers'
import { uniqueMilliseconds } from '../base/uniqueTime'
import { errorText } from '../common/loading/LoadState'
import { OneAtATime } from '../common/loading/OneAtATime'
import type { PageLife } from '../common/PageLife'
import { tellUnsaved } from '../common/popups/attempt'
import { showToast } from '../common/popups/toast'
import { whileWanted } from '../net/sendInTurn'
import { logWarning } from '../platform/log'
import type { RecordList } from '../store/RecordList'
import { beginner } from '../store/recordOwner'
import { session } from '../store/session'
import { type RecordWrite, writeRecords } from '../store/writeRecords'
import { AttachedPhotos } from './AttachedPhotos'
import type { PhotoForm } from './choosePhotos'
import { handedOver, whileUnderWay } from './handedOver'
import { referenceTo } from './picture'
import { type Owner, type OwnKind, photosOf, removePhoto, waitingPhotos } from './uploads/waitingPhotos'

interface DraftForm extends PhotoForm {
  /** Missing for a form without photos. */
  kind?: OwnKind
  /** The photos of the record that the form changes. What is taken off here stays the record's until it is saved. */
  stored?: readonly string[]
}
const wordsOnly: DraftForm = { most: 0, sources: {} }

/** What every list of drafts stores beside the words. */
export const draftFields = {
  id: text,
  draftId: optional(text),
  photos: optional(listOf(text)),
  /** When it was last written in. */
  updatedAt: optional(wholeNumber),
}

interface Sent {
  /** Addresses of the photos. */
  pictures: string[]
  /** The same each time. */
  draftId: string
}

/** How a form goes to the server. */
interface Delivery<F extends object> {
  /** What the user calls it, such as "评价": he may be elsewhere when he reads that it has failed. */
  name: string
  /** Told once the server has it. */
  done: string
  /** Told where a failure has no words of its own. */
  failed?: string
  /** All that is sent, but for the photos. The phone keeps it: an app that is ended sends it after its next start. */
  form: F
  post(form: F & Sent): Promise<unknown>
}

interface Words {
  /** Of what the form is about. */
  id: string
  draftId?: string
  /** Missing where they are only those that lie under the draft's id. */
  photos?: string[]
}

/**
 * What the user writes into a form. It stays on the phone until it is saved, sent or given up, whatever happens to the
 * app: its words in a list of drafts, its photos beside them, under the same id.
 */
export class FormDraft<T extends Words> {
  /** Those on their way to the server. Whoever opens such a form again finds it there. */
  private static readonly underWay = new Set<unknown>()

  words: T
  readonly photos: AttachedPhotos
  /** The same each time that it is sent: when an answer was lost, the server changes what it has already got. */
  draftId: string
  private isSent = false
  private readonly sending = new OneAtATime()
  private readonly user = beginner()
  private stopKeeping = () => {}
  /** The user has been told that the phone can't store it. */
  private isTold = false

  private constructor(
    private readonly drafts: RecordList<T>,
    /** As it is before anything is written. */
    readonly untouched: T,
    private readonly form: DraftForm,
  ) {
    const { stored = [] } = form
    this.words = drafts.get(untouched.id) ?? untouched
    this.draftId = this.words.draftId ?? randomId()
    const kept = this.keptPhotos.map(({ id }) => referenceTo(id))
    this.photos = new AttachedPhotos(form, stored, this.words.photos ?? [...stored, ...kept])
    makeModel<this, 'form' | 'user' | 'stopKeeping'>(this, {
      words: observableRef,
      untouched: false,
      form: false,
      user: false,
      stopKeeping: false,
    })
    this.startKeeping()
  }

  /** Begins with what was left before, or empty when the phone cannot read that. */
  static async open<T extends Words>(drafts: RecordList<T>, untouched: T, form = wordsOnly) {
    await Promise.all([drafts.load(), waitingPhotos.load()]).catch(() => undefined)
    const isIt = (each: unknown): each is FormDraft<T> =>
      each instanceof FormDraft &&
      each.drafts === drafts &&
      each.untouched.id === untouched.id &&
      each.user.isHere()
    return [...FormDraft.underWay].find(isIt) ?? new FormDraft(drafts, untouched, form)
  }

  /** The form shows what is on its way, or has arrived. */
  get isResting(): boolean {
    return this.sending.busy || this.isSent
  }

  /** Also false while a photo is being prepared. */
  get canSend(): boolean {
    return !this.isResting && !this.photos.adding.busy
  }

  /** How far it is; missing unless it is being sent. */
  get sendingText(): string | undefined {
    if (!this.sending.busy) return undefined
    const { uploadedCount, photos } = this.photos
    return uploadedCount < photos.length ? `图片上传中 ${uploadedCount}/${photos.length}` : '提交中...'
  }

  /**
   * Sends what is written, whatever becomes of its page. The user is told wherever he is by then, and the form still
   * holds what has failed. Gives whether the server has it.
   */
  async send<F extends object>(
    life: PageLife,
    { name, done, failed = '提交失败，请稍后重试', form, post }: Delivery<F>,
  ): Promise<boolean> {
    if (!this.canSend) return false
    const isOwn = this.user.isHere
    const { draftId } = this
    const left = { id: draftId, at: uniqueMilliseconds(), list: this.drafts.name, formId: this.untouched.id }
    FormDraft.underWay.add(this)
    try {
      await this.sending.run(() =>
        whileUnderWay(draftId, () =>
          whileWanted(isOwn, new AbortController().signal, async signal => {
            const { references: photos } = this.photos
            const told = {
              name,
              done,
              failed,
              form: form as LooseRecord,
              photos,
              isGuests: !session.signedIn,
            }
            // On a full phone it goes out all the same, unless the app is ended.
            await handedOver.put({ ...left, ...told }).catch(() => undefined)
            const pictures = await this.photos.upload(signal)
            signal.throwIfAborted()
            await post({ ...form, pictures, draftId })
          }),
        ),
      )
      this.forget()
      this.tellSent()
      if (isOwn()) showToast(done)
    } catch (error) {
      const reason = errorText(error, failed)
      // Else it goes on when its user is back.
      if (isOwn()) await handedOver.remove(draftId).catch(() => undefined)
      if (isOwn()) showToast(life.open ? reason : `${name}未能提交：${reason}`)
    } finally {
      FormDraft.underWay.delete(this)
    }
    return this.isSent
  }

  private tellSent() {
    this.isSent = true
  }

  /** Also for a page that was opened while the form was on its way. */
  closeOnceSent(life: PageLife, delay: number) {
    const close = () => life.after(delay, () => life.close(true))
    life.onEnd(when(() => this.isSent, close))
  }

  change(words: Partial<T>) {
    this.words = { ...this.words, ...words }
  }

  /** Whether there is anything that would be lost. */
  get isChanged(): boolean {
    const fields = Object.keys(this.untouched) as (keyof T)[]
    return (
      this.photos.changed || fields.some(name => !compareStructural(this.words[name], this.untouched[name]))
    )
  }

  /** Once it is saved, sent or given up. The form still shows what it did. */
  forget() {
    this.stopKeeping()
    const { draftId } = this
    this.draftId = randomId()
    this.store(write => {
      this.remove(write)
      write.remove(handedOver, draftId)
    })
  }

  /** A part of the step that stores the record of the form, which gets the photos. `forget` it when that is done. */
  handOver(write: RecordWrite, owner: Owner) {
    this.photos.keep(write, owner)
    write.remove(this.drafts, this.untouched.id)
  }

  private remove(write: RecordWrite) {
    write.remove(this.drafts, this.untouched.id)
    for (const { id } of this.keptPhotos) removePhoto(write, id)
  }

  /** Leaves the form empty for what comes next. */
  clear() {
    this.forget()
    this.isSent = false
    this.words = this.untouched
    this.photos.clear()
    this.startKeeping()
  }

  private get keptPhotos() {
    const { kind } = this.form
    return kind ? photosOf(kind, this.untouched.id) : []
  }

  /** Needs no end: it watches nothing but the draft itself, and goes from the memory with it. */
  private startKeeping() {
    this.stopKeeping = reaction(() => [this.words, ...this.photos.photos], this.keep)
  }

  private keep() {
    const { words, isChanged } = this
    const { kind } = this.form
    // What is written into an empty form is something new.
    if (!isChanged) this.draftId = randomId()
    const { draftId } = this
    const { references: photos } = this.photos
    this.store(write => {
      if (!isChanged) return this.remove(write)
      write.put(this.drafts, { ...words, draftId, updatedAt: uniqueMilliseconds(), ...(kind && { photos }) })
      if (kind) this.photos.keepNew(write, { kind, recordId: this.untouched.id })
      for (const photo of this.keptPhotos)
        if (!photos.includes(referenceTo(photo.id))) removePhoto(write, photo.id)
    })
  }

  private store(collect: (write: RecordWrite) => void) {
    this.user.store(() => {
      writeRecords(collect).catch(error => {
        logWarning('未能保存草稿', error)
        // Only once, as the next letter will fail, too.
        if (!this.isTold) tellUnsaved(error)
        this.isTold = true
      })
    })
  }
}
