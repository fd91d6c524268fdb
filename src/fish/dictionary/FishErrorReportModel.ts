import { makeModel } from '../../base/model'
import { anyText, record } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { showToast } from '../../common/popups/toast'
import { sendReport } from '../../community/userReports'
import { draftFields, FormDraft } from '../../media/FormDraft'
import { RecordList } from '../../store/RecordList'

interface ErrorDraft {
  /** Of the species. */
  id: string
  note: string
}

const drafts = new RecordList<ErrorDraft>('fish_error_drafts', {
  read: record({ ...draftFields, note: anyText }),
})

export class FishErrorReportModel {
  readonly sending = new OneAtATime()

  private constructor(private readonly draft: FormDraft<ErrorDraft>) {
    makeModel(this)
  }

  static async open(fishId: string): Promise<FishErrorReportModel> {
    return new FishErrorReportModel(await FormDraft.open(drafts, { id: fishId, note: '' }))
  }

  get note(): string {
    return this.draft.words.note
  }

  setNote(note: string) {
    this.draft.change({ note })
  }

  /** Gives true once the server has it. */
  submit = () => this.sending.run(() => this.send())

  private async send(): Promise<boolean> {
    const { note, draft } = this
    if (note.trim() === '') {
      showToast('请输入具体错误内容')
      return false
    }
    try {
      const { draftId } = draft
      await sendReport({ type: 5, title: '鱼种报错', note, sid: draft.words.id, options: 1, draftId })
      draft.forget()
      showToast('提交成功')
      return true
    } catch (error) {
      showToast(errorText(error, '提交失败'))
      return false
    }
  }
}
