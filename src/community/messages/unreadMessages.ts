import { reaction, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import type { PageLife } from '../../common/PageLife'
import { session, whenUserChanges } from '../../store/session'
import { fetchUnreadMessageCount, findLastUnreadCount } from '../api'

/** How many messages the user has not read: the same wherever it shows, and nothing without a login. */
class UnreadMessages {
  count = 0
  private isKnown = false
  private arrivals = 0
  /** Counts the questions to the server and the messages read here. An answer from before the latest is out of date. */
  private moment = 0

  constructor() {
    makeModel<this, 'moment'>(this, { moment: false })
    whenUserChanges(this.forget)
  }

  /** Runs by itself, so a failure is not told and the last number stays. */
  async renew() {
    if (!session.signedIn) return
    const asked = ++this.moment
    const setCount = (count?: number) =>
      runInAction(() => {
        if (count === undefined || asked !== this.moment) return
        this.count = Math.max(count, 0)
        this.isKnown = true
      })
    const answer = fetchUnreadMessageCount().catch(() => undefined)
    if (!this.isKnown) setCount(await findLastUnreadCount().catch(() => undefined))
    setCount(await answer)
  }

  readOne() {
    this.moment++
    this.count = Math.max(this.count - 1, 0)
  }

  readAll() {
    this.moment++
    this.count = 0
  }

  private forget() {
    this.readAll()
    this.isKnown = false
    // After a login that had expired, the pages that show it are still open.
    void this.renew()
  }

  /** Messages have come from outside. */
  tellOfNew() {
    this.arrivals++
    void this.renew()
  }

  /** Runs at each arrival of messages while the page is open. */
  onNew(life: PageLife, run: () => void) {
    life.onEnd(reaction(() => this.arrivals, run))
  }
}

export const unreadMessages = new UnreadMessages()
