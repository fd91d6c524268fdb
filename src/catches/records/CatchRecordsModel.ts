/*
 * Holds the state of a page of the user's own catches: the paged records, the summary of one
 * species, the order and the layout. The filter is fixed for the life of the model, while the
 * order is read anew for each request. Refreshing and catch changes go through loads, which covers
 * both records and species.
 */
import { makeModel } from '../../base/model'
import { catchChanges } from '../../caught/catchChanges'
import type { CatchSummary } from '../../caught/catchSummary'
import { LoadState } from '../../common/loading/LoadState'
import { Loads } from '../../common/loading/Loads'
import { PagedList } from '../../common/loading/PagedList'
import type { PageLife } from '../../common/PageLife'
import { askQuestion, showActionSheet } from '../../common/popups/dialogs'
import { showToast } from '../../common/popups/toast'
import { push } from '../../navigation/stack'
import { deleteCatch } from '../api'
import { carryOut } from '../detail/catchMenu'
import { catchDetailPage, catchPublishPage } from '../pages'
import {
  fetchCatchRecords,
  fetchSpeciesRecord,
  findLastRecords,
  findLastSpeciesRecord,
  type RecordFilter,
  type RecordOrder,
} from './api'
import type { SpeciesRecord } from './speciesRecord'

export class CatchRecordsModel {
  readonly records: PagedList<CatchSummary>
  /** Rests unless the page is about one species. */
  readonly species: LoadState<SpeciesRecord, string>
  /**
   * Given as a function because this field is initialised before the constructor has assigned
   * records and species.
   */
  readonly loads = new Loads(() => [this.records, this.species])
  order: RecordOrder = 'time'
  layout: 'list' | 'grid' = 'list'

  constructor(
    life: PageLife,
    private readonly filter: RecordFilter,
  ) {
    // Both callbacks read this.order when they run, so a reload after changeOrder asks for the new
    // order without a new list being made.
    this.records = new PagedList(
      life,
      (page, signal) => fetchCatchRecords({ ...filter, shownIds: this.shownIds }, this.order, page, signal),
      page => findLastRecords(filter, this.order, page),
    )
    this.species = new LoadState(life, fetchSpeciesRecord, {
      subject: filter.fishId,
      known: findLastSpeciesRecord,
    })
    // The filter never changes and is left out of the model's state. Being private, it has to be
    // named in the type arguments.
    makeModel<this, 'filter'>(this, { filter: false })
    catchChanges.follow(life, this.loads.renew)
  }

  /** By which a spot is found whose first catch is gone. One of two is still there when the other has just been deleted. */
  private get shownIds(): string | undefined {
    // The list asks for the first time while it is being made.
    const records: CatchRecordsModel['records'] | undefined = this.records
    // With records 7, 8 and 9 on show this leads to "7,8". The ids go along with the request only:
    // subjectOf drops them, so a kept answer is found again whichever records are showing.
    const shown = records?.items.slice(0, 2).map(({ id }) => id) ?? []
    return this.filter.recordSpotId && shown.length > 0 ? shown.join() : undefined
  }

  get rowsOfThree(): CatchSummary[][] {
    const { items } = this.records
    // Seven items give three rows of 3, 3 and 1, and an empty list gives none.
    return Array.from({ length: Math.ceil(items.length / 3) }, (_, row) => items.slice(row * 3, row * 3 + 3))
  }

  changeOrder() {
    // Has to change before the reload, which reads it for its request.
    this.order = this.order === 'weight' ? 'time' : 'weight'
    void this.records.reload()
  }

  changeLayout() {
    // Both layouts draw the same loaded records, so nothing is fetched.
    this.layout = this.layout === 'list' ? 'grid' : 'list'
    showToast(this.layout === 'list' ? '列表显示' : '大图模式')
  }

  open({ id }: CatchSummary) {
    void push(catchDetailPage, { id })
  }

  showActions(record: CatchSummary) {
    return showActionSheet([
      { label: '编辑', onPressed: () => void push(catchPublishPage, { catchId: record.id }) },
      { label: '删除', isDestructive: true, onPressed: () => void this.remove(record) },
    ])
  }

  private async remove({ id }: CatchSummary) {
    const question = { title: '删除确认', content: '确定要删除这条记录吗？', destructive: true }
    // The deletion is requested only once the question has been answered with yes, and the list is
    // touched only if carryOut reports success.
    if ((await askQuestion(question)) && (await carryOut('删除', deleteCatch(id)))) {
      this.records.change(each => each.id === id)
    }
  }
}
