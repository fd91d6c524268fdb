import { reaction, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { tellUnsaved } from '../../common/popups/attempt'
import { askQuestion, askToDiscard } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { addressAt } from '../../location/placeAddress'
import { AttachedPhotos } from '../../media/AttachedPhotos'
import { catchLimits } from '../../shared/formLimits'
import { writeRecords } from '../../store/writeRecords'
import { type CatchDraft, isBeingChanged, isWaiting, placeOfPhoto } from '../drafts/catchDraft'
import {
  catchDrafts,
  changeDraft,
  dropChanges,
  holdDraft,
  releaseDraft,
  storeDraft,
  withdrawDraft,
} from '../drafts/catchDrafts'
import { changedDraft } from '../drafts/changedDraft'
import { choosePlace } from '../drafts/choosePlace'
import { mayShowPlace } from '../drafts/mayShowPlace'
import { mayShowStamps } from '../drafts/mayShowStamps'
import { Publishing } from '../drafts/Publishing'
import { photoSources } from '../drafts/photoSources'
import { SpeciesChoice } from './SpeciesChoice'
import { tellUploads } from './tellUploads'

/** A catch that is filled in. Whatever changes is on the phone at once. */
export class CatchFormModel {
  readonly photos: AttachedPhotos
  readonly species: SpeciesChoice
  private readonly publishing: Publishing
  private readonly deciding = new OneAtATime()
  /** The address of the draft's place, where the draft itself has none. */
  private foundAddress?: string

  constructor(
    private readonly life: PageLife,
    private last: CatchDraft,
  ) {
    this.photos = new AttachedPhotos({ most: catchLimits.photos, sources: photoSources }, last.photos)
    this.species = new SpeciesChoice(life, this)
    this.publishing = new Publishing(life)
    makeModel<this, 'last'>(this, { last: false })
    holdDraft(last)
    life.onEnd(() => releaseDraft(last))
    life.onEnd(reaction(() => [...this.photos.photos], this.keepPhotos))
    life.onEnd(reaction(() => this.draft.place, this.findAddress, { fireImmediately: true }))
    life.onEnd(tellUploads(last.id, () => this.isSending))
    life.leaveBy(this.leave)
  }

  /** Once it is published, and the page closes, as it was last. */
  get draft(): CatchDraft {
    this.last = catchDrafts.get(this.last.id) ?? this.last
    return this.last
  }

  get isEdit(): boolean {
    return this.draft.catchId !== undefined
  }

  /** The catch has been handed over, and the form still waits to see it published. */
  get isSending(): boolean {
    return this.publishing.isSending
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
    void changeDraft(this.draft, changes)
  }

  choosePlace() {
    const { draft } = this
    const { place, showLocation } = draft
    choosePlace(draft, { source: 'publish', ...place, showLocation: place && showLocation }).catch(
      tellUnsaved,
    )
  }

  async publish() {
    await this.deciding.run(async () => {
      await this.photos.allRead()
      if (!this.life.open || !(await this.isComplete())) return
      if (!(await mayShowPlace(this.draft, this.life.signal))) return
      if (!(await mayShowStamps(this.draft, this.photos.exchange))) return
      try {
        // A full phone may have refused them before.
        await this.storePhotos()
        const left = await this.publishing.run(this.draft)
        if (!left || isWaiting(left)) this.life.close(!left)
      } catch (error) {
        tellUnsaved(error)
      }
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

  /**
   * What was handed over stays so, and what was changed since goes, if the user says so. A catch that was never handed
   * over stays as a draft.
   */
  async leave() {
    const stored = catchDrafts.get(this.draft.id)
    // What takes an earlier edit back goes out all the same.
    const kept = stored?.end ? undefined : stored
    const isReading = this.photos.preparing
    if (this.isEdit || kept?.handedOver) {
      const isChanged = isReading || (kept && isBeingChanged(kept))
      if (isChanged && !(await askToDiscard('发布'))) return
      if (kept && isChanged) await dropChanges(kept).catch(tellUnsaved)
    } else if (isReading || (kept && !isEmpty(kept))) {
      showToast('已存为草稿，点“发渔获”可继续填写')
      if (isReading) void this.photos.allRead().then(this.keepPhotos)
    } else if (kept) await withdrawDraft(kept).catch(tellUnsaved)
    this.life.close()
  }

  private keepPhotos() {
    this.storePhotos().catch(tellUnsaved)
  }

  private storePhotos() {
    const { photos, draft } = this
    return writeRecords(write => {
      photos.keepNew(write, { kind: 'catch', recordId: draft.id })
      const changes = { photos: photos.references, ...this.toldByPhoto }
      storeDraft(write, draft, present => changedDraft(present, changes))
    })
  }

  /** A new catch takes its time from its first photo, and its place unless the user has chosen one himself. */
  private get toldByPhoto(): Partial<CatchDraft> {
    const { photos, references } = this.photos
    const [first] = photos
    const { fishTime, place } = this.draft
    const there = typeof first === 'object' ? placeOfPhoto(first) : undefined
    const isGone = place?.photo !== undefined && !references.includes(place.photo)
    const isTimeOpen = typeof first !== 'string' && (!this.isEdit || fishTime === undefined)
    return {
      ...(isTimeOpen && { fishTime: first?.takenAt.getTime() }),
      // The leave to show the former place was for that one.
      ...((isGone || (!place && there)) && { place: there, showLocation: false }),
    }
  }
}

/** Nobody has entered anything, or all of it has been taken back. */
const isEmpty = ({ photos, content, fish, place, fishLengthEs, fishWeightEs, waterDepth }: CatchDraft) =>
  photos.length === 0 &&
  content.trim() === '' &&
  !(fish ?? place ?? waterDepth) &&
  fishLengthEs &&
  fishWeightEs

const withoutWords = {
  title: '提示',
  content: '您还未填写描述内容,是否继续提交?',
  confirm: '继续提交',
}
