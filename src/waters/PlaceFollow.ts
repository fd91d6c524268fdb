import { reaction } from 'mobx'
import { makeModel } from '../base/model'
import { errorText } from '../common/loading/LoadState'
import type { PageLife } from '../common/PageLife'
import { showToast } from '../common/popups/toast'
import { requireSignIn } from '../navigation/requireSignIn'
import { whenNetworkReturns } from '../net/networkReturn'
import { logWarning } from '../platform/log'
import { session } from '../store/session'
import { setWaterFollowed } from './api'
import { follows, loadFollowedPlaces, recallFollowedPlaces } from './followedPlaces'
import { type PlaceIdentity, placeKey } from './place'

/** The button that follows a place, or stops that. */
export class PlaceFollow {
  /** @param place may turn out to be another one with its details */
  constructor(
    life: PageLife,
    private readonly place: () => PlaceIdentity,
  ) {
    makeModel<this, 'place'>(this, { place: false })
    const isUnknown = () => session.signedIn && follows.has(this.key) === undefined
    const ask = () => {
      if (isUnknown()) void learnFollows()
    }
    life.onEnd(reaction(isUnknown, ask, { fireImmediately: true }))
    life.onEnd(whenNetworkReturns(ask))
  }

  private get key(): string {
    return placeKey(this.place())
  }

  get followed(): boolean {
    return follows.has(this.key) ?? false
  }

  get busy(): boolean {
    return follows.isChanging(this.key)
  }

  get label(): string {
    return this.busy ? '处理中' : this.followed ? '已收藏' : '收藏'
  }

  async followPlace() {
    const wanted = !this.followed
    if (!(await requireSignIn())) return
    try {
      await follows.change(this.key, () => this.send(wanted))
      // The phone then keeps the list as it is now, should there be no network when it is opened.
      loadFollowedPlaces().catch(error => logWarning('收藏列表未能刷新', error))
    } catch (error) {
      showToast(errorText(error, '操作失败，请重试'))
    }
  }

  /** The server only switches, so what holds there must be known first. */
  private async send(wanted: boolean): Promise<boolean> {
    if (follows.has(this.key) === undefined) await loadFollowedPlaces()
    if (follows.has(this.key) === wanted) {
      showToast(wanted ? '已收藏' : '取消收藏')
      return wanted
    }
    const told = await setWaterFollowed(this.place())
    showToast(told ?? (wanted ? '已收藏' : '取消收藏'))
    // Another phone may have switched it meanwhile.
    return told ? !told.includes('取消') : wanted
  }
}

const learnFollows = () =>
  loadFollowedPlaces()
    .catch(recallFollowedPlaces)
    .catch(error => logWarning('查询收藏状态失败', error))
