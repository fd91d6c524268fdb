import { reaction } from 'mobx'
import { makeModel } from '../base/model'
import { errorText } from '../common/loading/LoadState'
import type { PageLife } from '../common/PageLife'
import { showToast } from '../common/popups/toast'
import { requireSignIn } from '../navigation/requireSignIn'
import { whenNetworkReturns } from '../net/networkReturn'
import { logWarning } from '../platform/log'
import { placeKind } from '../shared/placeKind'
import { session } from '../store/session'
import { setWaterFollowed } from './api'
import { follows, loadFollowedPlaces, recallFollowedPlaces } from './followedPlaces'
import { placeKey } from './place'
import type { ReviewedPlace } from './reviews/reviewedPlace'

/** The button that follows a place, or stops that. */
export class PlaceFollow {
  /** @param place is asked for each time, since its id may change when its details come */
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
      // So that the phone keeps the new list for when there is no network.
      loadFollowedPlaces().catch(error => logWarning('收藏列表未能刷新', error))
    } catch (error) {
      showToast(errorText(error, '操作失败，请重试'))
    }
  }

  /** A server that only switches between the two has to be asked first which one it has. */
  private async send(wanted: boolean): Promise<boolean> {
    if (!follows.isCertain(this.key)) await loadFollowedPlaces()
    if (follows.has(this.key) !== wanted) await setWaterFollowed(followed(this.place()), wanted)
    showToast(wanted ? '已收藏' : '取消收藏')
    return wanted
  }
}

/** For spots and grounds the server wants the number that their details tell, else that of the kind. */
const followed = ({ id, placeType, reviewType }: ReviewedPlace) => ({
  id,
  type: placeType === placeKind.spot || placeType === placeKind.fishingGround ? reviewType : placeType,
})

const learnFollows = () =>
  loadFollowedPlaces()
    .catch(recallFollowedPlaces)
    .catch(error => logWarning('查询收藏状态失败', error))
