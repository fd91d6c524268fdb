/*
 * Loads the user's catch spots for one page and renews them whenever catchChanges reports a
 * change.
 */
import { makeModel } from '../../base/model'
import { catchChanges } from '../../caught/catchChanges'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { push } from '../../navigation/stack'
import { catchRecordsPage } from '../pages'
import { fetchCatchFootprints, findLastFootprints } from './api'
import type { CatchFootprints, CatchSpot } from './catchSpots'

export class CatchFootprintsModel {
  readonly footprints: LoadState<CatchFootprints>

  constructor(life: PageLife) {
    // There is one list for the whole account, so the subject is a constant that the fetch
    // ignores.
    this.footprints = new LoadState(life, fetchCatchFootprints, { subject: 'all', known: findLastFootprints })
    makeModel(this)
    catchChanges.follow(life, this.footprints.renew)
  }

  open({ id, address }: CatchSpot) {
    // The spot's address travels as fishName, which the records page uses as its title.
    void push(catchRecordsPage, { recordSpotId: id, fishName: address })
  }
}
