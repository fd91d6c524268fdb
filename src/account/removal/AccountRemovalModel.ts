import { runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showLoadingOverlay, showToast } from '../../common/popups/toast'
import { goTo } from '../../navigation/stack'
import { session } from '../../store/session'
import { destroyAccount } from '../api'
import { signOut } from '../signOut'
import { describeBelongings } from './belongings'
import { forgetAccount } from './forgetAccount'

interface Question {
  title: string
  content: string
  confirm: string
}

const questions: Question[] = [
  {
    title: '确认注销账号',
    content: '注销后账号信息将被清除且不可恢复，确定继续吗？',
    confirm: '继续',
  },
  {
    title: '二次确认',
    content: '这是最后一步，注销完成后无法撤销。是否确认注销？',
    confirm: '确认注销',
  },
]

/** One for the whole app, as it goes on when its page is left. */
const removing = new OneAtATime()

export class AccountRemovalModel {
  readonly removing = removing
  /** What goes with the account; missing until that is known. */
  belongings?: string

  constructor(
    private readonly life: PageLife,
    private readonly ask: (question: Question) => Promise<boolean>,
  ) {
    makeModel<this, 'ask'>(this, { ask: false })
    void this.count()
  }

  private async count() {
    const belongings = await describeBelongings(this.life.signal)
    runInAction(() => {
      this.belongings = belongings
    })
  }

  async start() {
    for (const question of questions) {
      if (!(await this.ask(question)) || !this.life.open) return
    }
    await this.removing.run(() => this.remove())
  }

  private async remove() {
    const hide = showLoadingOverlay('正在注销账号...')
    const { userId } = session
    try {
      await destroyAccount()
      // Whether or not the page is still there: the phone must not keep the login of an account that is gone.
      await signOut()
      await forgetAccount(userId)
      if (this.life.open && !session.signedIn) goTo('/login')
    } catch (error) {
      // Whoever has lost his login meanwhile has been told why.
      if (session.signedIn) showToast(errorText(error, '注销失败，请稍后重试'))
    } finally {
      hide()
    }
  }
}
