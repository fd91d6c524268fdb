/*
 * Holds the state of a species page: its details, the chosen tab and the catches of other anglers.
 * The details load first; once they are there, the list of catches is created, and choosing its
 * tab fills it.
 */
import { when } from 'mobx'
import { makeModel } from '../../base/model'
import { catchChanges } from '../../caught/catchChanges'
import type { CatchSummary } from '../../caught/catchSummary'
import { LoadState } from '../../common/loading/LoadState'
import { Loads } from '../../common/loading/Loads'
import { PagedList } from '../../common/loading/PagedList'
import type { PageLife } from '../../common/PageLife'
import { fetchCatchesOfSpecies, fetchFishDetail, findLastFishDetail } from '../api'
import type { FishDetail } from '../fishDetail'

export const speciesTabs = {
  property: '鱼种属性',
  tips: '垂钓技巧',
  bait: '优势饵料',
  catch: '钓友渔获',
}
export type SpeciesTab = keyof typeof speciesTabs

export class FishDictionaryModel {
  readonly detail: LoadState<FishDetail, string>
  selectedTab: SpeciesTab = 'property'
  /** Of other anglers; asked for once the species is there. */
  catches?: PagedList<CatchSummary> = undefined
  /**
   * A function, as both parts are set later: it finds the list of catches once that exists.
   */
  readonly loads = new Loads(() => [this.detail, this.catches])

  constructor(
    private readonly life: PageLife,
    readonly fishId: string,
  ) {
    this.detail = new LoadState<FishDetail, string>(life, (signal, id) => fetchFishDetail(id, signal), {
      subject: fishId,
      known: findLastFishDetail,
    })
    // Must come before the next line, where loadCatches is handed over by itself although it uses
    // this.
    makeModel(this)
    // Fires once, so later refreshes keep the same list; if the page ends earlier, the wait is
    // called off.
    life.onEnd(when(() => this.detail.status === 'loaded', this.loadCatches))
    catchChanges.follow(life, this.loads.renew)
  }

  select(tab: SpeciesTab) {
    this.selectedTab = tab
    // An empty list is asked for again on choosing the tab; a filled one is left as it is.
    if (tab === 'catch' && this.catches?.empty) void this.catches.refresh()
  }

  private loadCatches() {
    this.catches = new PagedList(this.life, (page, signal) =>
      fetchCatchesOfSpecies(this.fishId, page, signal),
    )
  }
}
