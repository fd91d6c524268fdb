/*
 * Keeps what the result page shows: the chosen candidate, the open tab and the loaded detail of
 * that candidate's species. Choosing another candidate moves the detail along, while the tab stays
 * as it was.
 */
import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { fetchFishDetail, findLastFishDetail } from '../api'
import type { FishDetail } from '../fishDetail'
import type { IdentifyCandidate } from './identifyCandidate'

/**
 * The keys also make up the ResultTab type, so a tab added here asks the compiler for its body as
 * well.
 */
export const resultTabs = { property: '鱼种属性', tips: '垂钓技巧', bait: '优势饵料' }
export type ResultTab = keyof typeof resultTabs

export class FishIdentifyResultModel {
  current: IdentifyCandidate
  tab: ResultTab = 'property'
  /** Of the current candidate. */
  readonly detail: LoadState<FishDetail, string>

  constructor(life: PageLife, first: IdentifyCandidate) {
    this.current = first
    // The species id is the subject of the load: it starts with the first candidate and is
    // replaced through turnTo.
    this.detail = new LoadState<FishDetail, string>(
      life,
      (signal, fishId) => fetchFishDetail(fishId, signal),
      {
        subject: first.fishId,
        known: findLastFishDetail,
      },
    )
    // The candidate is plain data that is swapped as a whole, so only the reference is observed
    // and not its fields.
    makeModel(this, { current: observableRef })
  }

  /**
   * Both lines belong together: current supplies name and confidence, detail the rest, and
   * changing just one would mix two species. The load runs on by itself and shows its outcome
   * through detail.
   */
  select(candidate: IdentifyCandidate) {
    this.current = candidate
    void this.detail.turnTo(candidate.fishId)
  }

  show(tab: ResultTab) {
    this.tab = tab
  }
}
