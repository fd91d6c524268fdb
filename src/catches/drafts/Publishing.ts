import { when } from 'mobx'
import { makeModel } from '../../base/model'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { session } from '../../store/session'
import { type CatchDraft, isWaiting } from './catchDraft'
import { catchDrafts, handOver } from './catchDrafts'

/** Milliseconds for which a page waits to see a catch published. */
const patience = 10_000

/** Hands catches over to the service that publishes them, and looks on for a while. */
export class Publishing {
  isSending = false
  /** Nobody is signed in, and the user has turned back from the login page. */
  private isLoginRefused = false

  constructor(private readonly life: PageLife) {
    makeModel(this)
    life.onShownAgain(this.lookAtLogin)
  }

  /** Gives what is left on the phone: nothing of a catch from the form that is published. */
  async run(draft: CatchDraft, signal = this.life.signal): Promise<CatchDraft | undefined> {
    this.isSending = true
    this.lookAtLogin()
    try {
      await handOver(draft)
      if (navigator.onLine) await this.lookOn(draft, signal)
    } finally {
      this.end()
    }
    const left = catchDrafts.get(draft.id)
    if (!left || !isWaiting(left)) return left
    if (this.isLoginRefused) showToast('已保存，登录后自动发布')
    else showToast(navigator.onLine ? '网络较慢，将在后台继续发布' : '已保存，有网络时自动发布')
    return left
  }

  private end() {
    this.isSending = false
  }

  private lookAtLogin() {
    this.isLoginRefused = !session.signedIn
  }

  private async lookOn({ id }: CatchDraft, signal: AbortSignal) {
    const isSettled = () => !catchDrafts.get(id)?.handedOver || this.isLoginRefused
    // If the login has expired, its page opens above this one, and the user may need longer for it than `patience`.
    do await when(isSettled, { timeout: patience, signal }).catch(() => undefined)
    while (!session.signedIn && !isSettled() && !signal.aborted)
  }
}
