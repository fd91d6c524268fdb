import { observableRef, reaction, runInAction, when } from 'mobx'
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { askQuestion, askToDiscard } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { locationPrivacyPage } from '../../location/pages'
import { addressAt } from '../../location/placeAddress'
import { AttachedPhotos } from '../../media/AttachedPhotos'
import { appCamera, appGallery } from '../../media/choosePhotos'
import { retryPhotos } from '../../media/uploads/waitingPhotos'
import { push } from '../../navigation/stack'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { type CatchDraft, catchDrafts, estimatedWeight, removeDraft } from './catchDrafts'
import { catchLimits } from './catchLimits'
import { SpeciesChoice } from './SpeciesChoice'
import { tellUploads } from './tellUploads'

/** Milliseconds for which the form waits to see its catch published. */
const patience = 10_000

/** A catch that is filled in. Whatever changes is on the phone at once. */
export class CatchFormModel {
  draft: CatchDraft
  readonly photos: AttachedPhotos
  readonly species: SpeciesChoice
  readonly publishing = new OneAtATime()
  /** The catch has been handed over, and the form still waits to see it published. */
  isSending = false
  /** The address of the draft's place, where the draft itself has none. */
  private foundAddress?: string
  /** Nobody is signed in, and the user has turned back from the login page. */
  private isLoginRefused = false

  constructor(
    private readonly life: PageLife,
    opened: CatchDraft,
  ) {
    this.draft = { ...opened, isQueued: false }
    this.photos = new AttachedPhotos(
      { most: catchLimits.photos, sources: { 拍照: appCamera, 从手机相册选择: appGallery } },
      opened.photos,
    )
    this.species = new SpeciesChoice(life, this)
    makeModel(this, { draft: observableRef })
    life.onEnd(reaction(() => [this.draft, ...this.photos.photos], this.keep))
    life.onEnd(reaction(() => this.draft.place, this.findAddress, { fireImmediately: true }))
    life.onEnd(tellUploads(opened.id, () => this.isSending))
    life.onShownAgain(this.lookAtLogin)
    life.onBack(() => {
      void this.leave()
      return true
    })
  }

  get isEdit(): boolean {
    return this.draft.catchId !== undefined
  }

  get address(): string | undefined {
    return this.draft.place?.address ?? this.foundAddress
  }

  /** A place that came from a photo, or was chosen without a network, has no address yet. */
  private async findAddress(place: CatchDraft['place']) {
    this.foundAddress = undefined
    const found = place && !place.address ? await addressAt(place.position) : undefined
    if (this.draft.place === place) runInAction(() => (this.foundAddress = found?.names.address))
  }

  change(changes: Partial<CatchDraft>) {
    this.draft = { ...this.draft, ...changes }
  }

  /** A weight that is only estimated follows the length. */
  measure(key: 'fishLength' | 'fishWeight' | 'waterDepth', value: number) {
    this.change({ [key]: value, ...(key !== 'waterDepth' && { [`${key}Es`]: false }) })
    if (key === 'fishLength' && this.draft.fishWeightEs)
      this.change({ fishWeight: estimatedWeight(this.draft) })
  }

  async choosePlace() {
    const { place, fishTime: time } = this.draft
    const chosen = await push(locationPrivacyPage, { source: 'publish', ...place, time })
    if (chosen) this.change({ place: chosen })
  }

  async publish() {
    await this.publishing.run(async () => {
      await this.photos.allRead()
      if (this.life.open && (await this.isComplete())) await this.handOver()
    })
  }

  private async isComplete(): Promise<boolean> {
    const { fish, place, content } = this.draft
    const missing =
      (this.photos.photos.length === 0 && '请先上传渔获图片') ||
      (!fish && '请选择鱼种') ||
      (!place && '请选择位置')
    if (missing) showToast(missing)
    else if (content.trim() === '') return askQuestion(withoutWords)
    return !missing
  }

  /** From here on a service publishes the catch, also when this page has been closed. */
  private async handOver() {
    const { id } = this.draft
    this.isSending = true
    this.lookAtLogin()
    try {
      await retryPhotos('catch', id)
      await this.write({ isQueued: true, refusal: undefined })
    } catch (error) {
      return this.finish({ ...this.draft, refusal: errorText(error, '手机空间不足，无法保存') })
    }
    if (navigator.onLine) await this.lookOn()
    this.finish(catchDrafts.get(id))
  }

  private lookAtLogin() {
    this.isLoginRefused = !session.signedIn
  }

  private async lookOn() {
    const { signal } = this.life
    const isSettled = () => !catchDrafts.get(this.draft.id)?.isQueued || this.isLoginRefused
    // If the login has expired, its page opens above this one, and the user may need longer for it than `patience`.
    do await when(isSettled, { timeout: patience, signal }).catch(() => undefined)
    while (!session.signedIn && !isSettled() && this.life.open)
  }

  private finish(left?: CatchDraft) {
    this.isSending = false
    if (!left) return this.life.close(true)
    if (!left.isQueued) return this.change({ refusal: left.refusal, isTried: left.isTried })
    if (this.isLoginRefused) showToast('已保存，登录后自动发布')
    else showToast(navigator.onLine ? '网络较慢，将在后台继续发布' : '已保存，有网络时自动发布')
    this.life.close()
  }

  /** A new catch stays as a draft; changes to a published one go, if the user says so. */
  async leave() {
    const { id, content } = this.draft
    const kept = catchDrafts.get(id)
    const isEmpty = this.photos.photos.length === 0 && content.trim() === ''
    // One that was handed over before, and was only looked at here, still goes out.
    if (kept && !kept.isQueued && !this.isSending) {
      if (this.isEdit && !(await askToDiscard('发布'))) return
      if (this.isEdit || isEmpty) await removeDraft(id)
      else showToast('已存为草稿，点“发渔获”可继续填写')
    }
    this.life.close()
  }

  private keep() {
    const [first] = this.photos.photos
    const { fishTime, place } = this.draft
    const isTimeOpen = !this.isEdit || fishTime === undefined
    // A catch takes its time from its first photo.
    if (isTimeOpen && !first && fishTime !== undefined) return this.change({ fishTime: undefined })
    if (isTimeOpen && typeof first === 'object' && first.takenAt.getTime() !== fishTime) {
      const { takenAt, position } = first
      const there = position && { position, showLocation: false }
      return this.change({ fishTime: takenAt.getTime(), place: place ?? there })
    }
    this.write().catch(error => showToast(errorText(error, '手机空间不足，草稿无法保存')))
  }

  private write(changes: Partial<CatchDraft> = {}) {
    const draft = { ...this.draft, ...changes, photos: this.photos.references }
    return writeRecords(write => {
      write.put(catchDrafts, draft)
      this.photos.keep(write, { kind: 'catch', recordId: draft.id })
    })
  }
}

const withoutWords = {
  title: '提示',
  content: '您还未填写描述内容,是否继续提交?',
  confirm: '继续提交',
}
