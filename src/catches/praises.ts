import { showToast } from '../common/popups/toast'
import { Toggle } from '../community/Toggle'

/** What can be praised, as an answer told it. */
export interface Praisable {
  id: string
  praised?: boolean
  praiseNum?: number
}

/** What the user has praised of one kind. Nobody takes a praise back. */
export class Praises extends Toggle<Praisable> {
  constructor() {
    super(({ praised, praiseNum }) => ({ marked: praised, count: praiseNum }))
  }

  async praise(thing: Praisable, send: () => Promise<unknown>) {
    if (this.isJustMarked(thing)) return
    if (this.has(thing)) return showToast('您已点赞过')
    await this.turn(thing, async () => {
      await send()
      return '点赞成功 经验+1'
    })
  }
}

export const catchPraises = new Praises()
export const commentPraises = new Praises()
