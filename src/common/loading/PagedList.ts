import { observableShallow } from 'mobx'
import type { PageLife } from '../../navigation/PageLife'
import { makeModel } from '../model'
import { showToast } from '../overlays/toast'
import { errorText } from './LoadState'
import { Latest } from './latest'

export interface ListPage<T> {
  items: T[]
  /** How many pages there are in all. */
  pages: number
}

/**
 * A list that comes page by page. The page number moves on only after success; a refresh keeps the old
 * items until the new ones are there; a new filter (`restart`) wins over a load that is under way.
 */
export class PagedList<T> {
  items: T[] = []
  status: 'loading' | 'loaded' | 'failed' = 'loading'
  message?: string
  /** Which load is under way: that of the first page, perhaps behind older items, or that of the next. */
  loading?: 'first' | 'next'
  private page = 0
  private pages = 1
  private running = Promise.resolve()
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly load: (page: number, signal: AbortSignal) => Promise<ListPage<T>>,
    /** A first page that does not fill the screen asks for the next by itself. */
    private readonly fillsScreen = 10,
  ) {
    this.latest = new Latest(life)
    makeModel<this, 'running' | 'latest' | 'load' | 'fillsScreen'>(this, {
      items: observableShallow,
      running: false,
      latest: false,
      load: false,
      fillsScreen: false,
    })
    void this.restart()
  }

  get more(): boolean {
    return this.page < this.pages
  }

  get empty(): boolean {
    return this.status === 'loaded' && this.items.length === 0
  }

  /** For another filter or another try: empties the list and loads visibly. */
  restart(): Promise<void> {
    this.items = []
    this.status = 'loading'
    this.message = undefined
    return this.loadFirst(error => {
      this.status = 'failed'
      this.message = errorText(error)
    })
  }

  refresh(): Promise<void> {
    if (this.status === 'loading') return this.running
    if (this.status === 'failed') return this.restart()
    return this.loadFirst(error => showToast(errorText(error)))
  }

  async next(): Promise<void> {
    if (this.loading || this.status !== 'loaded' || !this.more) return
    this.loading = 'next'
    await this.ask(
      this.page + 1,
      answer => this.items.push(...answer.items),
      error => showToast(errorText(error)),
    )
  }

  /** Puts a changed item in place, or takes one out when nothing is given. */
  change(matches: (item: T) => boolean, changed?: T) {
    const index = this.items.findIndex(matches)
    if (index >= 0) this.items.splice(index, 1, ...(changed === undefined ? [] : [changed]))
  }

  private loadFirst(failed: (error: unknown) => void): Promise<void> {
    this.loading = 'first'
    const replace = (answer: ListPage<T>) => {
      this.items = answer.items
      this.status = 'loaded'
    }
    this.running = this.ask(1, replace, failed)
    return this.running
  }

  private ask(page: number, answered: (answer: ListPage<T>) => void, failed: (error: unknown) => void) {
    return this.latest.run(
      signal => this.load(page, signal),
      answer => {
        this.loading = undefined
        this.page = page
        this.pages = answer.pages
        answered(answer)
        if (this.items.length < this.fillsScreen) void this.next()
      },
      error => {
        this.loading = undefined
        failed(error)
      },
    )
  }
}
