import { makeModel } from '../base/model'
import { errorText } from '../common/loading/LoadState'
import { showToast } from '../common/popups/toast'
import { requireSignIn } from '../navigation/requireSignIn'
import { logWarning } from '../platform/log'
import { session } from '../store/session'
import { setWaterFollowed } from './api'
import { followIdOf, follows, loadFollowedPlaces, recallFollowedPlaces } from './followedPlaces'
import type { MapPlace } from './place'

/** The button that follows a place, or stops that. */
export class PlaceFollow {
  private readonly id: string

  constructor(private readonly place: MapPlace) {
    this.id = followIdOf(place)
    makeModel<this, 'place' | 'id'>(this, { place: false, id: false })
    if (session.signedIn && follows.has(this.id) === undefined) {
      loadFollowedPlaces()
        .catch(recallFollowedPlaces)
        .catch(error => logWarning('查询收藏状态失败', error))
    }
  }

  get followed(): boolean {
    return follows.has(this.id) ?? false
  }

  get busy(): boolean {
    return follows.isChanging(this.id)
  }

  get label(): string {
    return this.busy ? '处理中' : this.followed ? '已收藏' : '收藏'
  }

  async followPlace() {
    const wanted = !this.followed
    if (!(await requireSignIn())) return
    try {
      await follows.change(this.id, () => this.send(wanted))
      // The phone then keeps the list as it is now, should there be no network when it is opened.
      loadFollowedPlaces().catch(error => logWarning('收藏列表未能刷新', error))
    } catch (error) {
      showToast(errorText(error, '操作失败，请重试'))
    }
  }

  /** The server only switches, so what holds there must be known first. */
  private async send(wanted: boolean): Promise<boolean> {
    if (follows.has(this.id) === undefined) await loadFollowedPlaces()
    if (follows.has(this.id) === wanted) {
      showToast(wanted ? '已收藏' : '取消收藏')
      return wanted
    }
    const told = await setWaterFollowed(this.place)
    showToast(told ?? (wanted ? '已收藏' : '取消收藏'))
    // Another phone may have switched it meanwhile.
    return told ? !told.includes('取消') : wanted
  }
}
