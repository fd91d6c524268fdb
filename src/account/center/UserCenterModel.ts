import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { loadOwnThings } from '../../objects/countUnsent'
import { mapObjects } from '../../objects/mapObjectStore'
import { cloudSync } from '../../objects/sync/cloudSync'
import { trackSessions } from '../../objects/tracks/trackStore'
import { logInfo } from '../../platform/log'
import { session } from '../../store/session'
import { noteNews, stateOfPull } from '../../sync/pullChanges'
import { syncNotes } from '../../sync/syncNotes'
import { fetchUserCenter } from '../api'
import { leavePage } from '../leavePage'

/**
 * Brings the profile up to date whenever the page comes into view, and asks for news of the user's other phones. The page
 * itself reads the session.
 */
export class UserCenterModel {
  private renewing = false
  /** Of what the user keeps on the map; a full phone may refuse it. */
  readonly reading: LoadState<unknown>

  constructor(private readonly life: PageLife) {
    this.reading = new LoadState(life, () => Promise.all([mapObjects.load(), trackSessions.load()]))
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
      await syncNotes.load()
      const { isBehindCloud, ...profile } = await fetchUserCenter(this.life.signal, stateOfPull())
      await session.mergeUserInfo(userId, profile)
      if (isBehindCloud === true && session.userId === userId && !cloudSync.busy) await noteNews()
    } catch {
      // Nobody has asked, and what is shown stays true.
      logInfo('个人信息未能刷新')
    } finally {
      this.renewing = false
    }
  }
}
