import { LoadState } from '../common/loading/LoadState'
import type { PageLife } from '../navigation/PageLife'
import { fetchFishDictionary, findLastDictionary } from './api'
import { FishSearch } from './FishSearch'
import type { FishDictionary } from './fishEntries'

export class FishSearchSheetModel {
  readonly search: FishSearch
  /** Its hot species stand ready; all of it is kept, so that the search works on the water, too. */
  readonly dictionary: LoadState<FishDictionary>

  constructor(life: PageLife) {
    this.search = new FishSearch(life)
    this.dictionary = new LoadState(life, fetchFishDictionary, {
      subject: 'all',
      known: findLastDictionary,
    })
  }
}
