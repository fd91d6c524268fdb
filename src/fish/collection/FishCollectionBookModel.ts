/*
 * Loads the user's species book and decides where a tap on a species leads. The kept answer is at
 * hand through findLastCollectionBook, and the book is renewed when catchChanges reports
 * something, since a new or deleted catch can change what is unlocked.
 */
import { makeModel } from '../../base/model'
import { catchRecordsPage } from '../../catches/pages'
import { catchChanges } from '../../caught/catchChanges'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { push } from '../../navigation/stack'
import { fetchCollectionBook, findLastCollectionBook } from '../api'
import { openFishDictionaryPage } from '../pages'
import type { CollectedSpecies, CollectionBook } from './collectionBook'

export class FishCollectionBookModel {
  readonly book: LoadState<CollectionBook>

  constructor(life: PageLife) {
    this.book = new LoadState(life, fetchCollectionBook, { subject: 'own', known: findLastCollectionBook })
    makeModel(this)
    catchChanges.follow(life, this.book.renew)
  }

  /** The user's catches of it, or what there is to know of one that he still misses. */
  open({ unlock, fish: { id, fishName } }: CollectedSpecies) {
    // Uses nothing of the model itself, so the page can pass this method on by itself.
    if (unlock) void push(catchRecordsPage, { fishId: id, fishName })
    else openFishDictionaryPage(id)
  }
}
