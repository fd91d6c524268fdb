import { makeAutoObservable, observableShallow } from 'mobx'
import type { PageLife } from '../../navigation/PageLife'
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
  loadingMore = false
  private page = 0
  private pages = 1
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly load: (page: number, signal: AbortSignal) => Promise<ListPage<T>>,
    /** A first page that does not fill the screen asks for the next by itself. */
    private readonly fillsScreen = 10,
  ) {
    this.latest = new Latest(life)
    makeAutoObservable<this, 'latest' | 'load' | 'fillsScreen'>(this, {
      items: observableShallow,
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
    if (this.status !== 'loaded') return this.restart()
    return this.loadFirst(error => showToast(errorText(error)))
  }

  async next(): Promise<void> {
    if (this.loadingMore || !this.more || this.status !== 'loaded') return
    this.loadingMore = true
    const page = this.page + 1
    await this.latest.run(
      signal => this.load(page, signal),
      answer => {
        this.loadingMore = false
        this.take(page, answer)
      },
      error => {
        this.loadingMore = false
        showToast(errorText(error))
      },
    )
  }

  /** Puts a changed item in place, or takes one out when nothing is given. */
  change(matches: (item: T) => boolean, changed?: T) {
    const index = this.items.findIndex(matches)
    if (index >= 0) this.items.splice(index, 1, ...(changed === undefined ? [] : [changed]))
  }

  private loadFirst(failed: (error: unknown) => void) {
    this.loadingMore = false
    return this.latest.run(
      signal => this.load(1, signal),
      answer => {
        this.items = []
        this.status = 'loaded'
        this.take(1, answer)
      },
      failed,
    )
  }

  private take(page: number, answer: ListPage<T>) {
    this.items.push(...answer.items)
    this.page = page
    this.pages = answer.pages
    if (this.items.length < this.fillsScreen && this.more) void this.next()
  }
}
