import { observableShallow, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { whenNetworkReturns } from '../../net/networkReturn'
import { trueNow } from '../../net/serverClock'
import { logWarning } from '../../platform/log'
import type { PageLife } from '../PageLife'
import { Latest } from './Latest'
import { errorText, isStale, type Known, sayNothing, tell } from './LoadState'

export interface ListPage<T> {
  items: T[]
  /** How many pages there are in all. */
  pages: number
  /** How many entries there are in all, where the server tells. */
  total?: number
}

/** A first page that does not fill the screen asks for the next by itself. */
const fillsScreen = 10

/** A server that gives the same page again and again is not asked for ever. */
const mostRepeats = 5

/**
 * A list that comes page by page. The page number moves on only after success; a refresh keeps the old
 * items until the new ones are there; a new filter (`reload`) wins over a load that is under way.
 * New or removed entries move others from one page to the next or back between two answers: none of them shows twice,
 * and none is skipped.
 */
export class PagedList<T extends { id: string }> {
  items: T[] = []
  status: 'loading' | 'loaded' | 'failed' = 'loading'
  message?: string
  /** When what is shown came. */
  private loadedAt?: Date
  /** The same, if that was earlier and nothing newer has come since. */
  since?: Date
  /** Which load is under way: that of the first page, perhaps behind older items, or that of the next. */
  loading?: 'first' | 'next'
  /** The next page did not come. It is asked for again at the user's wish, or once the network is back. */
  interrupted = false
  private page = 0
  private pages = 1
  total = 0
  /** After a removal the last page that was read has entries that were not on it before. */
  private movedUp = false
  /** So many pages in a row held nothing new. */
  private repeats = 0
  private running = Promise.resolve()
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly load: (page: number, signal: AbortSignal) => Promise<ListPage<T>>,
    /** What the phone has kept of an earlier visit. It shows until the answer comes. */
    private readonly known: (page: number) => Promise<Known<ListPage<T>> | undefined> = async () => undefined,
  ) {
    this.latest = new Latest(life)
    makeModel<this, 'running' | 'load' | 'known'>(this, {
      items: observableShallow,
      running: false,
      load: false,
      known: false,
    })
    life.onEnd(whenNetworkReturns(this.catchUp))
    void this.reload()
  }

  get more(): boolean {
    return this.page < this.pages
  }

  get empty(): boolean {
    return this.status === 'loaded' && this.items.length === 0
  }

  /** Empties the list and loads visibly: the first time, after "重试", or for another filter. */
  reload(): Promise<void> {
    this.items = []
    this.status = 'loading'
    this.message = undefined
    this.loadedAt = undefined
    this.since = undefined
    const failed = (error: unknown) => {
      if (this.since) return
      this.status = 'failed'
      this.message = errorText(error)
    }
    return this.loadFirst(failed, this.loadOrLookUp)
  }

  /** For the user, who asks for the newest: the first page, behind what is shown. A failure is only told in passing. */
  refresh(): Promise<void> {
    if (this.status === 'loading') return this.running
    if (this.status === 'failed') return this.reload()
    return this.loadFirst(tell)
  }

  /**
   * For the page by itself: every page that was read, so that whoever has scrolled far down stays where he is. Nobody
   * has asked, so a failure only shows in the content's age.
   */
  renew(): Promise<void> {
    if (this.status !== 'loaded') return this.refresh()
    this.loading = 'first'
    const pages = Array.from({ length: this.page }, (_, index) => index + 1)
    const loadAll = async (_: number, signal: AbortSignal) => {
      const answers = await Promise.all(pages.map(page => this.load(page, signal)))
      const items = new Map(answers.flatMap(answer => answer.items.map(item => [item.id, item])))
      return { ...answers[0]!, items: [...items.values()] }
    }
    this.running = this.ask(this.page, sayNothing, loadAll)
    return this.running
  }

  async next(): Promise<void> {
    if (this.loading || this.status !== 'loaded' || !this.more) return
    this.loading = 'next'
    const page = this.movedUp ? this.page : this.page + 1
    await this.ask(page, tell, this.loadOrFind)
  }

  /**
   * Puts changed items in place, or takes them out when nothing is given. An answer that is on its way may not know of
   * it, so it is asked for again.
   */
  change(matches: (item: T) => boolean, changed?: (item: T) => T) {
    const others = this.items.filter(item => !matches(item)).length
    const count = this.items.length - others
    if (count === 0) return
    if (changed) this.items = this.items.map(item => (matches(item) ? changed(item) : item))
    else {
      this.items = this.items.filter(item => !matches(item))
      this.movedUp = true
      this.total -= count
    }
    if (this.loading === 'first') void this.renew()
  }

  private catchUp() {
    if (this.status === 'failed' || this.since) void this.renew()
    else if (this.interrupted) void this.next()
  }

  private loadFirst(failed: (error: unknown) => void, load = this.load): Promise<void> {
    this.loading = 'first'
    this.running = this.ask(1, failed, load)
    return this.running
  }

  private async loadOrLookUp(page: number, signal: AbortSignal) {
    const lookedUp = this.lookUp(signal)
    try {
      return await this.load(page, signal)
    } catch (error) {
      await lookedUp
      throw error
    }
  }

  private async lookUp(signal: AbortSignal) {
    const found = await this.find(1)
    if (!found || signal.aborted || this.status !== 'loading') return
    runInAction(() => {
      this.total = found.value.total ?? 0
      this.addPage(1, found.value, true)
      this.since = found.time
    })
  }

  /** While the first page is one that the phone has kept, the next ones are, too, as far as there are any. */
  private async loadOrFind(page: number, signal: AbortSignal) {
    const found = this.since && (await this.find(page))
    return found ? found.value : this.load(page, signal)
  }

  private async find(page: number) {
    try {
      return await this.known(page)
    } catch (error) {
      logWarning('读取上次的数据失败', error)
      return undefined
    }
  }

  private ask(page: number, failed: (error: unknown) => void, load = this.load) {
    const anew = this.loading === 'first'
    return this.latest.run(
      signal => load(page, signal),
      answer => {
        this.loading = undefined
        this.interrupted = false
        if (anew) {
          this.loadedAt = new Date(trueNow())
          this.since = undefined
        }
        this.movedUp = !anew && (answer.total ?? 0) < this.total
        this.total = answer.total ?? 0
        // What moved up to the page before comes first.
        const added = this.movedUp ? 0 : this.addPage(page, answer, anew)
        if (this.items.length < fillsScreen || added === 0) void this.next()
      },
      error => {
        this.loading = undefined
        this.interrupted = !anew
        if (anew && isStale(this.loadedAt)) this.since = this.loadedAt
        failed(error)
      },
    )
  }

  /** Gives how many entries were added. Those before a known one are newer than the list, and wait for a refresh. */
  private addPage(page: number, { items, pages }: ListPage<T>, anew: boolean): number {
    const known = new Set(anew ? [] : this.items.map(({ id }) => id))
    const added = items.slice(items.findLastIndex(({ id }) => id !== '' && known.has(id)) + 1)
    if (anew) this.items = added
    else this.items.push(...added)
    this.status = 'loaded'
    this.page = page
    this.repeats = added.length === 0 ? this.repeats + 1 : 0
    this.pages = items.length === 0 || this.repeats > mostRepeats ? page : pages
    return added.length
  }
}
