/*
 * Holds what the user types about a wrong place and turns it into a report. All words live in a
 * `FormDraft`, which `open` fetches before the model exists; the getters read from it and the
 * setters write to it. `submit` builds the report from the chosen type only, although the draft
 * keeps the fields of the others too.
 */
import { makeModel } from '../../base/model'
import { anyRecord, anyText, type LooseRecord, record } from '../../base/readers'
import type { PageLife } from '../../common/PageLife'
import { sendReport } from '../../community/userReports'
import type { AttachedPhotos } from '../../media/AttachedPhotos'
import { appCamera, systemAlbum } from '../../media/choosePhotos'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { RecordList } from '../../store/RecordList'
import type { ReviewedPlace } from '../reviews/reviewedPlace'
import { type CorrectionType, correctionTypesFor } from './correctionTypes'

/** The place that something is wrong with. */
export type CorrectedPlace = Pick<ReviewedPlace, 'id' | 'reviewType' | 'name'>

interface CorrectionDraft {
  /** Of the place: its kind and id. */
  id: string
  /** Of a `CorrectionType`; empty before one is chosen. */
  typeId: string
  description: string
  /** By the keys of their fields; also of types that are no longer chosen: the user may choose them again. */
  values: LooseRecord
}

const drafts = new RecordList<CorrectionDraft>('correction_drafts', {
  read: record({ ...draftFields, typeId: anyText, description: anyText, values: anyRecord }),
})

const form = {
  kind: 'correction',
  most: 6,
  sources: { 拍摄: appCamera, 从相册中选择: systemAlbum },
} as const

/** The form for corrections to what the app says of a place, kept until it is sent. */
export class PlaceFeedbackModel {
  readonly types: CorrectionType[]

  /**
   * Private because the draft has to be opened first, which takes a promise; `open` is the way in.
   */
  private constructor(
    private readonly life: PageLife,
    readonly place: CorrectedPlace,
    readonly draft: FormDraft<CorrectionDraft>,
  ) {
    draft.closeOnceSent(life, 1500)
    this.types = correctionTypesFor(place.reviewType)
    makeModel(this, { place: false, types: false })
  }

  static async open(life: PageLife, place: CorrectedPlace): Promise<PlaceFeedbackModel> {
    // The kind is part of the key, as ids alone might meet between kinds: market 18001 of kind 18
    // gets '18.18001'.
    const id = `${place.reviewType}.${place.id}`
    const empty = { id, typeId: '', description: '', values: {} }
    return new PlaceFeedbackModel(life, place, await FormDraft.open(drafts, empty, form))
  }

  /**
   * An empty `typeId`, or one this kind isn't offered, falls back to the first type, so the form
   * has a type from the start.
   */
  get type(): CorrectionType {
    return this.types.find(({ id }) => id === this.draft.words.typeId) ?? this.types[0]!
  }

  get description(): string {
    return this.draft.words.description
  }

  get photos(): AttachedPhotos {
    return this.draft.photos
  }

  get canSubmitFeedback(): boolean {
    return this.description.trim() !== '' && this.draft.canSend
  }

  choose({ id: typeId }: CorrectionType) {
    this.draft.change({ typeId })
  }

  describe(description: string) {
    this.draft.change({ description })
  }

  told(key: string): string {
    return anyText(this.draft.words.values[key]) ?? ''
  }

  change(key: string, value: string) {
    // Copies the other values along, since `change` is given the whole `values` record; without
    // the spread, each edit would drop the other fields.
    this.draft.change({ values: { ...this.draft.words.values, [key]: value } })
  }

  async submit() {
    if (!this.canSubmitFeedback) return
    await this.draft.send(this.life, {
      name: '反馈',
      done: '提交成功，感谢您的反馈！',
      form: this.report,
      post: sendReport,
    })
  }

  private get report() {
    const { place, description } = this
    const { label, fields, attached } = this.type
    // Without `attached`, the fields fill the three slots in their order, and missing ones become
    // empty. For time_fee with 05:30, 18:00 and 免费, `attach` is '05:30-18:00', `attach1` is '免费'
    // and `attach2` is empty. `told` is passed without its object, so it has to stay bound to the
    // model.
    const [attach = '', attach1 = '', attach2 = ''] =
      attached?.(this.told) ?? fields.map(({ key }) => this.told(key))
    return {
      type: 7,
      sid: place.id,
      subType: place.reviewType,
      title: place.name,
      note: description,
      options: label,
      attach,
      attach1,
      attach2,
    } as const
  }
}
