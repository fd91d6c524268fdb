import { makeModel } from '../../base/model'
import { anyRecord, anyText, type LooseRecord, record } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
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
  done = false
  private readonly sending = new OneAtATime()

  private constructor(
    private readonly life: PageLife,
    private readonly place: CorrectedPlace,
    private readonly draft: FormDraft<CorrectionDraft>,
  ) {
    this.types = correctionTypesFor(place.reviewType)
    makeModel<this, 'place'>(this, { place: false, types: false })
  }

  static async open(life: PageLife, place: CorrectedPlace): Promise<PlaceFeedbackModel> {
    const empty = { id: `${place.reviewType}.${place.id}`, typeId: '', description: '', values: {} }
    return new PlaceFeedbackModel(life, place, await FormDraft.open(drafts, empty, form))
  }

  get type(): CorrectionType {
    return this.types.find(({ id }) => id === this.draft.words.typeId) ?? this.types[0]!
  }

  get description(): string {
    return this.draft.words.description
  }

  get photos(): AttachedPhotos {
    return this.draft.photos
  }

  get isSending(): boolean {
    return this.sending.busy
  }

  /** Also off while a photo is being prepared, and for good once the report is out. */
  get canSubmitFeedback(): boolean {
    return this.description.trim() !== '' && !this.isSending && !this.done && !this.photos.adding.busy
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
    this.draft.change({ values: { ...this.draft.words.values, [key]: value } })
  }

  async submit() {
    if (!this.canSubmitFeedback) return
    if (this.endsTooEarly) showToast('结束日期不能早于开始日期')
    else await this.sending.run(() => this.send())
  }

  private get endsTooEarly(): boolean {
    return this.type.fields.some(
      ({ key, notBefore }) => notBefore && this.told(key) && this.told(key) < this.told(notBefore),
    )
  }

  private async send() {
    const { life, place, description, type, draft } = this
    const { fields, attached = told => fields.map(({ key }) => told(key)) } = type
    const [attach = '', attach1 = '', attach2 = ''] = attached(this.told)
    try {
      const pictures = await this.photos.upload(life.signal)
      await sendReport({
        type: 7,
        sid: place.id,
        subType: place.reviewType,
        title: place.name,
        note: description,
        options: type.label,
        attach,
        attach1,
        attach2,
        pictures,
        draftId: draft.draftId,
      })
      this.finish()
    } catch (error) {
      if (life.open) showToast(errorText(error, '提交失败，请稍后重试'))
    }
  }

  private finish() {
    this.done = true
    this.draft.forget()
    showToast('提交成功，感谢您的反馈！')
    this.life.after(1500, () => this.life.close(true))
  }
}
