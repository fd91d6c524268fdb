import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { showToast } from '../../common/popups/toast'
import { sendReport } from '../../community/userReports'

/** By species, what was written and not sent yet, so that nothing is lost when the box closes by mistake. */
const drafts = new Map<string, string>()

export class FishErrorReportModel {
  note: string
  readonly sending = new OneAtATime()

  constructor(private readonly fishId: string) {
    this.note = drafts.get(fishId) ?? ''
    makeModel<this, 'fishId'>(this, { fishId: false })
  }

  setNote(note: string) {
    this.note = note
    drafts.set(this.fishId, note)
  }

  /** Gives true once the server has it. */
  submit = () => this.sending.run(() => this.send())

  private async send(): Promise<boolean> {
    const { fishId, note } = this
    if (note.trim() === '') {
      showToast('请输入具体错误内容')
      return false
    }
    try {
      await sendReport({ type: 5, title: '鱼种报错', note, sid: fishId, options: 1 })
      drafts.delete(fishId)
      showToast('提交成功')
      return true
    } catch (error) {
      showToast(errorText(error, '提交失败'))
      return false
    }
  }
}
