import { runInAction } from 'mobx'
import { requireSignIn } from '../account/requireSignIn'
import { errorText } from '../common/loading/LoadState'
import { OneAtATime } from '../common/loading/oneAtATime'
import { makeModel } from '../common/model'
import { showToast } from '../common/overlays/toast'
import { setWaterFollowed } from './api'
import type { MapPlace } from './place'

/** Whether the user follows a place, and the way to change that. */
export class PlaceFollow {
  followed: boolean
  private readonly request = new OneAtATime()

  constructor(private readonly place: MapPlace) {
    // The details tell it, but not every kind has any.
    this.followed = place.source === 'favorite:page'
    makeModel<this, 'place' | 'request'>(this, { place: false, request: false })
  }

  get busy(): boolean {
    return this.request.busy
  }

  /** For the button that switches it. */
  get label(): string {
    return this.busy ? '处理中' : this.followed ? '已收藏' : '收藏'
  }

  /** What the server says of it, when a page has loaded. */
  set(followed: boolean) {
    this.followed = followed
  }

  async followPlace() {
    if (!(await requireSignIn())) return
    await this.request.run(async () => {
      try {
        const told = await setWaterFollowed(this.place)
        runInAction(() => {
          // The server switches; for a place that it says nothing else of, its words tell to which side.
          this.followed = told ? !told.includes('取消') : !this.followed
        })
        showToast(told ?? (this.followed ? '已收藏' : '取消收藏'))
      } catch (error) {
        showToast(errorText(error, '操作失败，请重试'))
      }
    })
  }
}
