import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { sendReport } from '../../community/userReports'
import { AttachedPhotos } from '../../media/AttachedPhotos'
import { appCamera, systemAlbum } from '../../media/choosePhotos'
import type { ReviewedPlace } from '../reviews/reviewedPlace'
import { type CorrectionType, correctionTypesFor } from './correctionTypes'

/** The place that something is wrong with. */
export type CorrectedPlace = Pick<ReviewedPlace, 'id' | 'reviewType' | 'name'>

/** The form for corrections to what the app says of a place. */
export class PlaceFeedbackModel {
  readonly types: CorrectionType[]
  type: CorrectionType
  description = ''
  done = false
  readonly photos = new AttachedPhotos({
    most: 6,
    sources: { 拍摄: appCamera, 从相册中选择: systemAlbum },
  })
  /** Also of types that are no longer chosen: the user may choose them again. */
  private readonly values = new Map<string, string>()
  private readonly sending = new OneAtATime()

  constructor(
    private readonly life: PageLife,
    readonly place: CorrectedPlace,
  ) {
    this.types = correctionTypesFor(place.reviewType)
    this.type = this.types[0]!
    makeModel(this, { place: false, types: false, type: observableRef })
  }

  get isSending(): boolean {
    return this.sending.busy
  }

  /** Also off while a photo is being prepared, and for good once the report is out. */
  get canSubmitFeedback(): boolean {
    return this.description.trim() !== '' && !this.isSending && !this.done && !this.photos.adding.busy
  }

  choose(type: CorrectionType) {
    this.type = type
  }

  describe(description: string) {
    this.description = description
  }

  told(key: string): string {
    return this.values.get(key) ?? ''
  }

  change(key: string, value: string) {
    this.values.set(key, value)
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
    const { life, place, description, type } = this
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
      })
      this.finish()
    } catch (error) {
      if (life.open) showToast(errorText(error, '提交失败，请稍后重试'))
    }
  }

  private finish() {
    this.done = true
    showToast('提交成功，感谢您的反馈！')
    this.life.after(1500, () => this.life.close(true))
  }
}
