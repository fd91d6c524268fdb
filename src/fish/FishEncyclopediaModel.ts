import { LoadState } from '../common/loading/LoadState'
import type { PageLife } from '../common/PageLife'
import { fetchFishDictionary, findLastDictionary } from './api'
import { FishSearch } from './FishSearch'
import type { FishDictionary } from './fishEntries'

/** All species that the server knows, and a way to find one by its name. */
export class FishEncyclopediaModel {
  readonly search: FishSearch
  /** Kept on the phone, where the search looks when there is no network. */
  readonly dictionary: LoadState<FishDictionary>

  constructor(life: PageLife) {
    this.search = new FishSearch(life)
    this.dictionary = new LoadState(life, fetchFishDictionary, {
      subject: 'all',
      known: findLastDictionary,
    })
  }
}
