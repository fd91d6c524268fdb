import { reaction } from 'mobx'
import { makeModel } from '../base/model'
import { errorText } from '../common/loading/LoadState'
import type { PageLife } from '../common/PageLife'
import { placeKind } from '../common/placeKind'
import { showToast } from '../common/popups/toast'
import { requireSignIn } from '../navigation/requireSignIn'
import { whenNetworkReturns } from '../net/networkReturn'
import { logWarning } from '../platform/log'
import { session } from '../store/session'
import { setWaterFollowed } from './api'
import { follows, loadFollowedPlaces, recallFollowedPlaces } from './followedPlaces'
import { placeKey } from './place'
import type { ReviewedPlace } from './reviews/reviewedPlace'

/** The button that follows a place, or stops that. */
export class PlaceFollow {
  /** @param place may turn out to be another one with its details */
  constructor(
    life: PageLife,
    private readonly place: () => ReviewedPlace,
  ) {
    makeModel<this, 'place'>(this, { place: false })
    const isUnknown = () => session.signedIn && !follows.isCertain(this.key)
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
    if (!follows.isCertain(this.key)) await loadFollowedPlaces()
    if (follows.has(this.key) !== wanted) await setWaterFollowed(followed(this.place()))
    showToast(wanted ? '已收藏' : '取消收藏')
    return wanted
  }
}

/** Spots and grounds are followed under the number that their details tell. */
const followed = ({ id, placeType, reviewType }: ReviewedPlace) => ({
  id,
  type: placeType === placeKind.spot || placeType === placeKind.fishingGround ? reviewType : placeType,
})

const learnFollows = () =>
  loadFollowedPlaces()
    .catch(recallFollowedPlaces)
    .catch(error => logWarning('查询收藏状态失败', error))
