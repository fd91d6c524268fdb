/*
 * Holds what the page of the user's own catches shows and where its presses lead. Three answers
 * load on their own: the home figures, the times of the outings and the collection book. The
 * getters join them into the calendar and the species, so each part can show as soon as its own
 * answer is there. A changed catch renews all three, and a timer keeps today's date right.
 */
import { dayOf, minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { catchChanges } from '../../caught/catchChanges'
import { LoadState } from '../../common/loading/LoadState'
import { Loads } from '../../common/loading/Loads'
import { orLast } from '../../common/loading/PlainQuestion'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { fetchCollectionBook, findLastCollectionBook } from '../../fish/api'
import type { CollectedSpecies, CollectionBook } from '../../fish/collection/collectionBook'
import { fishCollectionBookPage } from '../../fish/pages'
import { push } from '../../navigation/stack'
import { trueNow } from '../../net/serverClock'
import { catchDetailPage, catchFootprintsPage, catchRecordsPage } from '../pages'
import { fetchCatchHome, fetchOutings, findLastHome, findLastOutings } from './api'
import { buildCatchCalendar } from './catchCalendar'
import { bestCatchOf, type CatchHome, type CatchTotal } from './catchHome'

const slogans = ['空军是不可能的，记录今日战况 🎣', '出征！激活你的第一份爆护档案 🚀']

/** The user's own catches at a glance. */
export class MyCatchModel {
  readonly home: LoadState<CatchHome>
  private readonly outings: LoadState<Date[]>
  private readonly book: LoadState<CollectionBook>
  readonly loads = new Loads(() => [this.home, this.outings, this.book])
  readonly slogan = slogans[Math.floor(Math.random() * slogans.length)]!
  private today = dayOf(trueNow())

  constructor(life: PageLife) {
    this.home = new LoadState(life, fetchCatchHome, { subject: 'all', known: findLastHome })
    this.outings = new LoadState(life, signal => orLast(fetchOutings(signal), findLastOutings))
    this.book = new LoadState(life, signal => orLast(fetchCollectionBook(signal), findLastCollectionBook))
    // Methods such as lookAtCalendar are handed on without their object and still use `this`, so
    // they must be bound before the next lines pass them on.
    makeModel(this)
    catchChanges.follow(life, this.loads.renew)
    life.every(minuteMs, this.lookAtCalendar)
  }

  /** What was caught on each of the last days. Until all is known, the latest catches tell some of it. */
  get calendar(): number[] {
    // A catch without a time gives an empty list, which flatMap drops. An empty answer of outings
    // still wins over these, since only a missing one lets them through.
    const latest = this.home.value?.recent.flatMap(({ fishTime }) => fishTime ?? [])
    return buildCatchCalendar(this.outings.value ?? latest ?? [], this.today)
  }

  /** All that the collection book has room for. */
  get species(): CollectedSpecies[] | undefined {
    const { value } = this.book
    // The common ones come first, and SpeciesProgress shows the first few in this order.
    return value && [...value.common, ...value.rare]
  }

  /**
   * A total without a value counts as 0 and brings only the toast. The last branch is the one for
   * species.
   */
  openTotal({ kind, value = 0 }: CatchTotal) {
    if (value <= 0) showToast('您还没有相关渔获，快去发布吧！')
    else if (kind === 'catches') this.openAll()
    else if (kind === 'spots') void push(catchFootprintsPage)
    else if (kind === 'weight') this.openBest()
    else this.openBook()
  }

  openBook() {
    void push(fishCollectionBookPage)
  }

  openAll() {
    void push(catchRecordsPage, { fishName: '累计渔获' })
  }

  /**
   * Serves both the weight total and the card. Nothing opens while home is missing, nothing was
   * weighed or the best catch has no id.
   */
  openBest() {
    const best = this.home.value && bestCatchOf(this.home.value)
    if (best?.id) this.open(best.id)
  }

  open(id: string) {
    void push(catchDetailPage, { id })
  }

  /** A page may stay open over midnight. */
  private lookAtCalendar() {
    // Within one day this sets the same text again, so the calendar moves on only after midnight
    // in China.
    this.today = dayOf(trueNow())
  }
}
