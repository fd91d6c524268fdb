import { makeModel } from '../../base/model'
import { catchChanges } from '../../caught/catchChanges'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { followedAnglers } from '../../community/anglers'
import { whenUserChanges } from '../../store/session'
import { fetchCatchDetail, findLastDetail, praiseCatch } from '../api'
import { catchPraises } from '../praises'
import { CommentsModel } from './CommentsModel'
import { authorOf, type CatchDetail } from './catchDetail'

export class CatchDetailModel {
  readonly detail: LoadState<CatchDetail, string>
  readonly comments: CommentsModel

  constructor(
    private readonly life: PageLife,
    id: string,
  ) {
    this.detail = new LoadState(life, load, { subject: id, known: findLastDetail })
    this.comments = new CommentsModel(life, id, () => void this.detail.refresh())
    makeModel(this)
    catchChanges.follow(life, () => this.detail.refresh())
    // What the user has praised, whom he follows and what he may do depends on who he is.
    life.onEnd(whenUserChanges(this.refresh))
  }

  async refresh() {
    await Promise.all([this.detail.refresh(), this.comments.list.refresh()])
  }

  praise(detail: CatchDetail) {
    return catchPraises.praise(detail, () => praiseCatch(detail.id))
  }

  leaveDeleted() {
    this.life.close()
  }
}

async function load(signal: AbortSignal, id: string): Promise<CatchDetail> {
  const [learnPraise, learnAngler] = [catchPraises.asking(), followedAnglers.asking()]
  const detail = await fetchCatchDetail(id, signal)
  learnPraise([detail])
  learnAngler([authorOf(detail)])
  return detail
}
