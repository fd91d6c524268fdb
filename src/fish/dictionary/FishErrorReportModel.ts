/*
 * Gathers a user's note on what is wrong with a species entry and sends it as a user report. The
 * text lives in a draft backed by the record list below, opened for the species id with an empty
 * note to start from. Edits go through the draft, and submitting hands it a form built from the
 * same words.
 */
import { makeModel } from '../../base/model'
import { anyText, record } from '../../base/readers'
import type { PageLife } from '../../common/PageLife'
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
  private constructor(
    private readonly life: PageLife,
    readonly draft: FormDraft<ErrorDraft>,
  ) {
    draft.closeOnceSent(life, 0)
    makeModel(this)
  }

  /**
   * The draft has to be opened before the model can exist, which a constructor cannot wait for;
   * hence the private constructor.
   */
  static async open(life: PageLife, fishId: string): Promise<FishErrorReportModel> {
    return new FishErrorReportModel(life, await FormDraft.open(drafts, { id: fishId, note: '' }))
  }

  get note(): string {
    return this.draft.words.note
  }

  setNote(note: string) {
    this.draft.change({ note })
  }

  async submit() {
    const { note, life, draft } = this
    // A note of nothing but whitespace ends here with a toast and no request. Any other note is
    // sent as typed, not trimmed.
    if (note.trim() === '') return showToast('请输入具体错误内容')
    await draft.send(life, {
      name: '报错',
      done: '提交成功',
      failed: '提交失败',
      form: { type: 5, title: '鱼种报错', note, sid: draft.words.id, options: 1 } as const,
      post: sendReport,
    })
  }
}
