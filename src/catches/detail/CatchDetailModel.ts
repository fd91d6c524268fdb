import { observableRef, when } from 'mobx'
import { makeModel } from '../../base/model'
import { catchChanges } from '../../caught/catchChanges'
import { LoadState } from '../../common/loading/LoadState'
import { Loads } from '../../common/loading/Loads'
import type { PageLife } from '../../common/PageLife'
import { followedAnglers } from '../../community/anglers'
import { whenUserChanges } from '../../store/session'
import { fetchCatchDetail, findLastDetail, praiseCatch } from '../api'
import type { Version } from '../drafts/catchDraft'
import { catchPraises } from '../praises'
import { CommentsModel } from './CommentsModel'
import { authorOf, type CatchDetail } from './catchDetail'
import { unsentEdit, withEdit } from './unsentEdit'

export class CatchDetailModel {
  readonly detail: LoadState<CatchDetail, string>
  readonly comments: CommentsModel
  readonly loads = new Loads(() => [this.detail, this.comments.list])
  /** An edit that has gone out since this answer came, which doesn't tell it. */
  private sent?: { edit?: Version; since?: CatchDetail }

  constructor(
    private readonly life: PageLife,
    private readonly id: string,
  ) {
    this.detail = new LoadState(life, load, { subject: id, known: findLastDetail })
    this.comments = new CommentsModel(
      life,
      id,
      () => this.detail.value?.usersId,
      () => void this.detail.renew(),
    )
    makeModel<this, 'sent'>(this, { sent: observableRef })
    catchChanges.follow(life, this.follow)
    // The lists below still show a catch that others have taken away.
    life.onEnd(
      when(
        () => this.detail.isGone,
        () => catchChanges.add(),
      ),
    )
    // What the user has praised, whom he follows and what he may do depends on who he is.
    life.onEnd(whenUserChanges(this.loads.renew))
  }

  private follow() {
    if (this.detail.isGone) return
    this.sent = { edit: this.edit, since: this.detail.value }
    void this.detail.renew()
  }

  /** As its author has left it, also before the server tells it so. */
  get shown(): CatchDetail | undefined {
    const { value } = this.detail
    const edit = this.edit ?? (this.sent?.since === value ? this.sent?.edit : undefined)
    return value && edit ? withEdit(value, edit) : value
  }

  get edit() {
    return unsentEdit(this.id)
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
