/*
 * Joins the two halves of a water's page: its detail, loaded through a PlaceModel, and the tabs
 * below. Both live as long as the page, and their loads are refreshed together.
 */
import { makeModel } from '../../base/model'
import { Loads } from '../../common/loading/Loads'
import type { PageLife } from '../../common/PageLife'
import { followedAnglers } from '../../community/anglers'
import { whenUserChanges } from '../../store/session'
import { PlaceModel } from '../PlaceModel'
import type { MapPlace } from '../place'
import { whenFiguresChange } from '../whenFiguresChange'
import { fetchWaterDetail, knownWater } from './api'
import { WaterTabsModel } from './WaterTabsModel'
import { type WaterDetail, withoutToday } from './waterDetail'

/** The page of a lake or river. */
export class WaterAreaModel {
  readonly water: PlaceModel<WaterDetail, string>
  readonly tabs: WaterTabsModel
  /**
   * Given as a function because field initialisers run before the constructor body: water and tabs
   * are not yet set here.
   */
  readonly loads = new Loads(() => [this.water.loads, this.tabs.loads])

  constructor(life: PageLife, place: MapPlace) {
    this.water = new PlaceModel(life, place, {
      subject: place.id,
      load: signal => loadWater(place, signal),
      known: () => knownWater(place),
      withReviews: true,
      exactly: true,
      withoutToday,
    })
    this.tabs = new WaterTabsModel(life, place)
    makeModel(this)
    whenFiguresChange(life, this.tabs.loads.renew)
    // Handing the result to onEnd ties the subscription to the life of the page.
    life.onEnd(whenUserChanges(this.tabs.loads.renew))
  }
}

async function loadWater(place: MapPlace, signal: AbortSignal): Promise<WaterDetail> {
  // Called before the request starts, and its result after the answer is there. A failed request
  // throws first and teaches nothing.
  const learnAnglers = followedAnglers.asking()
  const detail = await fetchWaterDetail(place, signal)
  learnAnglers(detail.anglers ?? [])
  return detail
}
