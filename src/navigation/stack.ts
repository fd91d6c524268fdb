import { observableShallow } from 'mobx'
import { makeModel } from '../base/model'
import { PageLife } from '../common/PageLife'
import { doubleTapTime } from '../common/popups/doubleTap'
import { pressToLeave } from './leaving'
import type { PageHandle } from './page'

export interface ShownPage {
  key: number
  openedAt: number
  handle: PageHandle<never, unknown>
  props: object
  life: PageLife
  /** The address of a page that has one. */
  path?: string
  leaving: boolean
  finish: (result: unknown) => void
}

export interface Destination {
  /** The route's name, for the usage events. */
  name: string
  handle: PageHandle<never, unknown>
  props: object
}

/** What the app decides: where a path leads, and which paths are open to whom. */
export interface RouteTable {
  resolve(path: string): Destination
  /** The path itself when it is open to the user, else the one that has to come first. */
  guard(path: string): string
  opened?(name: string): void
}

class PageStack {
  pages: ShownPage[] = []
  private nextKey = 1
  /** Set at the start, before the first path is opened. */
  private routes!: RouteTable

  constructor() {
    makeModel<this, 'nextKey' | 'routes'>(this, { pages: observableShallow, nextKey: false, routes: false })
  }

  setRoutes(routes: RouteTable) {
    this.routes = routes
  }

  /** The page that takes input: the last that is not on its way out. */
  get top(): ShownPage | undefined {
    return this.pages.findLast(each => !each.leaving)
  }

  /** Whether a page would be left after the top one has closed. */
  get canGoBack(): boolean {
    return this.pages.filter(each => !each.leaving).length > 1
  }

  get path(): string | undefined {
    return this.pages.findLast(each => !each.leaving && each.path)?.path
  }

  open(handle: PageHandle<never, unknown>, props: object, path?: string): Promise<unknown> {
    handle.load().catch(() => undefined)
    return new Promise(finish => {
      const key = this.nextKey++
      const life = new PageLife(result => this.close(key, result))
      const openedAt = performance.now()
      this.pages.push({ key, openedAt, handle, props, life, path, leaving: false, finish })
    })
  }

  /** On a busy phone the second half of a double tap comes before the new page is drawn over the button. */
  hasJustOpened(page: PageHandle<never, unknown> | string): boolean {
    const { top } = this
    const isSame = top && (top.path ?? top.handle) === page
    return isSame === true && performance.now() - top.openedAt < doubleTapTime
  }

  /** A page that the guard puts first closes with true when it lets the user through to the asked one. */
  async openPath(path: string): Promise<unknown> {
    const allowed = this.routes.guard(path)
    const { name, handle, props } = this.routes.resolve(allowed)
    this.routes.opened?.(name)
    const result = await this.open(handle, props, allowed)
    return allowed !== path && result === true ? this.openPath(path) : result
  }

  /** Fetches the script of a path's page, so that the page appears at once. */
  async preload(path: string) {
    await this.routes.resolve(path).handle.load()
  }

  /** Puts the path's page in place of all that is shown. */
  replaceAll(path: string) {
    const replaced = [...this.pages]
    void this.openPath(path)
    for (const each of replaced) this.end(each, undefined)
    this.pages = this.pages.filter(each => !replaced.includes(each))
  }

  close(key: number, result?: unknown) {
    const closing = this.pages.find(each => each.key === key && !each.leaving)
    // The last page stays: below it there is nothing to show.
    if (!closing || !this.canGoBack) return
    const wasTop = closing === this.top
    this.pages = this.pages.map(each => (each === closing ? { ...each, leaving: true } : each))
    this.end(closing, result)
    if (!wasTop) this.remove(key)
    else this.top?.life.showAgain()
  }

  /** Closes every page above that of this life. */
  closeAbove(life: PageLife) {
    const above = this.pages.slice(this.pages.findIndex(each => each.life === life) + 1)
    for (const { key } of above) this.close(key)
  }

  /** All but the first, and what was opened since this moment of `performance.now()`. */
  closeOpenedBefore(moment: number) {
    for (const { key, openedAt } of this.pages.slice(1)) if (openedAt < moment) this.close(key)
  }

  /** After the leaving page has slid out of view. */
  remove(key: number) {
    this.pages = this.pages.filter(each => each.key !== key)
  }

  back() {
    const { top } = this
    // A page may also have closed by itself.
    if (top?.life.handleBack() || top !== this.top) return
    if (this.canGoBack) this.top?.life.close()
    else pressToLeave()
  }

  private end(page: ShownPage, result: unknown) {
    page.life.end()
    page.finish(result)
  }
}

export const pageStack = new PageStack()

/** Opens a page over the present one; resolves when it closes, with what it hands back. */
export function push<Props extends object, Result>(
  handle: PageHandle<Props, Result>,
  ...[props]: Record<never, never> extends Props ? [props?: Props] : [props: Props]
): Promise<Result | undefined> {
  if (pageStack.hasJustOpened(handle as never)) return Promise.resolve(undefined)
  return pageStack.open(handle as never, props ?? {}) as Promise<Result | undefined>
}

/** Leads to a path in place of everything that is open. */
export function goTo(path: string) {
  pageStack.replaceAll(path)
}

/** Opens a path over the present page; resolves when its page closes. */
export function pushRoute(path: string): Promise<unknown> {
  return pageStack.hasJustOpened(path) ? Promise.resolve(undefined) : pageStack.openPath(path)
}
