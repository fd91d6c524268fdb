import { errorText } from '../common/loading/LoadState'
import { Marks } from '../common/loading/Marks'
import { showToast } from '../common/popups/toast'
import { requireSignIn } from '../navigation/requireSignIn'

/** What can be praised, as an answer told it. */
export interface Praisable {
  id: string
  praised?: boolean
  praiseNum?: number
}

/** What the user has praised of one kind, for all pages that show it. Nobody takes a praise back. */
export class Praises {
  private readonly marks = new Marks()

  /** Call it before a question for such things, and what it gives with the answer. */
  asking() {
    const asked = this.marks.asking()
    return (answered: readonly Praisable[]) => {
      for (const { id, praised } of answered) {
        if (praised !== undefined) this.marks.learn(asked, id, praised)
      }
    }
  }

  /** True from the tap on. */
  has({ id, praised = false }: Praisable): boolean {
    return this.marks.isChanging(id) || (this.marks.has(id) ?? praised)
  }

  /** With the user's own praise, also when the answer is older than that. */
  count(thing: Praisable): number | undefined {
    const { praiseNum, praised } = thing
    return praiseNum === undefined ? undefined : praiseNum + (this.has(thing) && !praised ? 1 : 0)
  }

  async praise(thing: Praisable, send: () => Promise<unknown>) {
    if (this.has(thing)) return showToast('您已点赞过')
    if (!(await requireSignIn())) return
    try {
      await this.marks.change(thing.id, async () => {
        await send()
        return true
      })
      showToast('点赞成功 经验+1')
    } catch (error) {
      showToast(errorText(error, '操作失败'))
    }
  }
}

export const catchPraises = new Praises()
export const commentPraises = new Praises()
