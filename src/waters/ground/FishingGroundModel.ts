/*
 * Keeps the state of a fishing ground's page: the PlaceModel that loads the ground and the tab
 * that is open.
 */
import { makeModel } from '../../base/model'
import type { PageLife } from '../../common/PageLife'
import { PlaceModel } from '../PlaceModel'
import type { MapPlace } from '../place'
import { fetchFishingGround, findLastGround } from './api'
import type { FishingGround } from './fishingGround'

export type GroundTab = 'info' | 'rules' | 'reviews'

export class FishingGroundModel {
  readonly ground: PlaceModel<FishingGround, string>
  tab: GroundTab = 'info'

  constructor(
    private readonly life: PageLife,
    place: MapPlace,
  ) {
    this.ground = new PlaceModel(life, place, {
      subject: place.id,
      // The whole place goes along, not just its id, because the request also carries what askFrom
      // takes from it.
      load: signal => fetchFishingGround(place, signal),
      known: findLastGround,
      withReviews: true,
      exactly: true,
    })
    makeModel(this)
  }

  choose(tab: GroundTab) {
    this.tab = tab
  }

  async review() {
    // The user may have left the page while the review was being written, so the tab changes only
    // if the review succeeded and the page is still open.
    if ((await this.ground.review()) && this.life.open) this.choose('reviews')
  }
}
