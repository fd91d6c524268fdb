import type { PageLife } from '../../common/PageLife'
import { loadOwnThings } from '../../objects/countUnsent'
import { logInfo } from '../../platform/log'
import { session } from '../../store/session'
import { fetchUserCenter } from '../api'
import { leavePage } from '../leavePage'

/** Brings the profile up to date whenever the page comes into view. The page itself reads the session. */
export class UserCenterModel {
  private renewing = false

  constructor(private readonly life: PageLife) {
    void loadOwnThings()
    void this.renew()
    life.onShownAgain(() => void this.renew())
  }

  back() {
    leavePage(this.life)
  }

  private async renew() {
    if (this.renewing || !session.signedIn) return
    this.renewing = true
    const { userId } = session
    try {
      await session.mergeUserInfo(userId, await fetchUserCenter(this.life.signal))
    } catch {
      // Nobody has asked, and what is shown stays true.
      logInfo('个人信息未能刷新')
    } finally {
      this.renewing = false
    }
  }
}
