import { observableRef } from 'mobx'
import { makeModel } from '../../base/model'
import { catchDetailPage } from '../../catches/pages'
import { catchPraises } from '../../catches/praises'
import type { CatchSummary } from '../../caught/catchSummary'
import { LoadState } from '../../common/loading/LoadState'
import { Loads } from '../../common/loading/Loads'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { push } from '../../navigation/stack'
import { placeKind } from '../../shared/placeKind'
import { openPlacePage } from '../openPlace'
import type { MapPlace } from '../place'
import {
  areaCatches,
  areaStatistics,
  type CatchFilter,
  fetchAreaCatches,
  fetchAreaStatistics,
  fetchHotSpots,
  hotSpots,
} from './api'
import type { AreaCatchStatistics, CatchOrder, HotSpot } from './areaCatches'

export const waterTabs = { spots: '钓点', catches: '本水域渔获', analytics: '数据分析' }
export type WaterTab = keyof typeof waterTabs

/** Where a water is fished, what was caught there, and what that adds up to. */
export class WaterTabsModel {
  chosen: WaterTab = 'spots'
  readonly spots: LoadState<HotSpot[], string>
  readonly catches: LoadState<CatchSummary[], CatchFilter>
  /** Asked for when its tab is first opened. */
  readonly statistics: LoadState<AreaCatchStatistics, string>
  readonly loads = new Loads(() => [this.spots, this.catches, this.statistics])
  /** The list before the last change of filter stays until the new one is there. */
  private before: CatchSummary[] = []

  constructor(
    life: PageLife,
    readonly place: MapPlace,
  ) {
    const { id } = place
    this.spots = new LoadState(life, signal => fetchHotSpots(place, signal), {
      subject: id,
      known: hotSpots.known,
    })
    this.catches = new LoadState(life, loadCatches, {
      subject: { waterId: id, order: 'latest' },
      known: areaCatches.known,
    })
    this.statistics = new LoadState(life, (signal, waterId) => fetchAreaStatistics(waterId, signal), {
      subject: undefined,
      known: areaStatistics.known,
    })
    makeModel<this, 'before'>(this, { place: false, before: observableRef })
  }

  choose(tab: WaterTab) {
    this.chosen = tab
    if (tab === 'analytics') void this.statistics.turnTo(this.place.id)
  }

  get filter(): CatchFilter {
    return this.catches.subject!
  }

  get shownCatches(): CatchSummary[] {
    return this.catches.value ?? this.before
  }

  order(order: CatchOrder) {
    this.turnTo({ ...this.filter, order })
  }

  /** Without an id all species. */
  onlySpecies(fishId?: string) {
    this.turnTo({ ...this.filter, fishId })
  }

  /** Whether the list shows less than all, or in another order. */
  get isFiltered(): boolean {
    const { order, fishId } = this.filter
    return order !== 'latest' || fishId !== undefined
  }

  openCatch(id: string) {
    void push(catchDetailPage, { id })
  }

  async openSpot(spot: HotSpot) {
    const { id, name, address, sourceType, position = this.place.position } = spot
    if (!id) return showToast('钓位信息不存在')
    await openPlacePage({
      id,
      name,
      address,
      userPosition: this.place.userPosition,
      placeType: placeKind.spot,
      // Without a position of its own it is shown at that of the water.
      position,
      source: 'water-detail',
      sourceType,
    })
  }

  private turnTo(filter: CatchFilter) {
    this.before = this.shownCatches
    void this.catches.turnTo(filter)
  }
}

async function loadCatches(signal: AbortSignal, filter: CatchFilter): Promise<CatchSummary[]> {
  const learnPraise = catchPraises.asking()
  const catches = await fetchAreaCatches(filter, signal)
  learnPraise(catches)
  return catches
}
