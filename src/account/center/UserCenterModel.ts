import type { PageLife } from '../../common/PageLife'
import { loadOwnThings } from '../../objects/countUnsent'
import { logInfo } from '../../platform/log'
import { session } from '../../store/session'
import { fetchUserCenter } from '../api'
import { leavePage } from '../leavePage'
import { removalAsked } from '../removal/forgetAccount'

/** Brings the profile up to date whenever the page comes into view. The page itself reads the session. */
export class UserCenterModel {
  private refreshing = false

  constructor(private readonly life: PageLife) {
    void loadOwnThings()
    void this.refresh()
    life.onShownAgain(() => void this.refresh())
  }

  back() {
    leavePage(this.life)
  }

  async refresh() {
    if (this.refreshing || !session.signedIn) return
    this.refreshing = true
    const { userId } = session
    try {
      await session.mergeUserInfo(userId, await fetchUserCenter(this.life.signal))
      // The account is still there, whatever its user once asked for.
      await removalAsked.remove()
    } catch {
      // Nobody asked for this refresh, and what is shown stays true.
      logInfo('个人信息未能刷新')
    } finally {
      this.refreshing = false
    }
  }
}
