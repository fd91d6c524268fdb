import { makeAutoObservable, observableShallow } from 'mobx'
import type { ComponentType } from 'react'
import { PageLife } from './PageLife'

/** A page that is loaded when it is first opened; made by `page()` in a feature's `pages.ts`. */
export class PageHandle<Props, Result = void> {
  component?: ComponentType<Props>
  private loading?: Promise<ComponentType<Props>>

  constructor(private readonly importPage: () => Promise<ComponentType<Props>>) {}

  load(): Promise<ComponentType<Props>> {
    this.loading ??= this.importPage().then(
      component => {
        this.component = component
        return component
      },
      error => {
        this.loading = undefined
        throw error
      },
    )
    return this.loading
  }

  /** States what the page hands back when it closes. */
  returns<NewResult>(): PageHandle<Props, NewResult> {
    return this as unknown as PageHandle<Props, NewResult>
  }

  /** Carries the result type only. */
  declare readonly resultType?: Result
}

const everyPage = new Set<PageHandle<never, never>>()

export function page<Props = Record<never, never>>(
  importPage: () => Promise<ComponentType<Props>>,
): PageHandle<Props> {
  const handle = new PageHandle<Props>(importPage)
  everyPage.add(handle as never)
  return handle
}

/** For the few pages that belong to the first script. */
export function readyPage<Props>(component: ComponentType<Props>): PageHandle<Props> {
  const handle = new PageHandle<Props>(async () => component)
  handle.component = component
  return handle
}

/** Fetches the pages' scripts while nobody waits, so that they open without a network, too. */
export async function preloadPages(signal: AbortSignal) {
  for (const handle of everyPage) {
    if (signal.aborted) return
    await handle.load().catch(() => undefined)
    await new Promise(resolve => setTimeout(resolve, 50))
  }
}

export interface ShownPage {
  key: number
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
  resolve(path: string, extra?: unknown): Destination
  guard(path: string): string
  opened?(name: string): void
}

class PageStack {
  pages: ShownPage[] = []
  private nextKey = 1
  private routes?: RouteTable

  constructor() {
    makeAutoObservable<this, 'nextKey' | 'routes'>(
      this,
      { pages: observableShallow, nextKey: false, routes: false },
      { autoBind: true },
    )
  }

  setRoutes(routes: RouteTable) {
    this.routes = routes
  }

  /** The page that takes input: the last that is not on its way out. */
  get top(): ShownPage | undefined {
    return this.pages.findLast(each => !each.leaving)
  }

  get path(): string | undefined {
    return this.pages.findLast(each => !each.leaving && each.path)?.path
  }

  open(handle: PageHandle<never, unknown>, props: object, path?: string): Promise<unknown> {
    handle.load().catch(() => undefined)
    return new Promise(finish => {
      const key = this.nextKey++
      const life = new PageLife(result => this.close(key, result))
      this.pages.push({ key, handle, props, life, path, leaving: false, finish })
    })
  }

  openPath(path: string, extra?: unknown): Promise<unknown> {
    const allowed = this.routes?.guard(path) ?? path
    const destination = this.find(allowed, extra)
    return this.open(destination.handle, destination.props, allowed)
  }

  /** Puts the path's page in place of all that is shown. */
  replaceAll(path: string) {
    const replaced = [...this.pages]
    void this.openPath(path)
    for (const each of replaced) this.end(each, undefined)
    this.pages = this.pages.filter(each => !replaced.includes(each))
  }

  close(key: number, result?: unknown) {
    const open = this.pages.filter(each => !each.leaving)
    const closing = open.find(each => each.key === key)
    // The last page stays: below it there is nothing to show.
    if (!closing || open.length === 1) return
    const wasTop = closing === this.top
    this.pages = this.pages.map(each => (each === closing ? { ...each, leaving: true } : each))
    this.end(closing, result)
    if (!wasTop) this.remove(key)
    else this.top?.life.showAgain()
  }

  /** After the leaving page has slid out of view. */
  remove(key: number) {
    this.pages = this.pages.filter(each => each.key !== key)
  }

  back() {
    if (!this.top?.life.handleBack()) this.top?.life.close()
  }

  private find(path: string, extra: unknown): Destination {
    if (!this.routes) throw new Error('No routes yet')
    const destination = this.routes.resolve(path, extra)
    this.routes.opened?.(destination.name)
    return destination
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
  return pageStack.open(handle as never, props ?? {}) as Promise<Result | undefined>
}

export function pop(result?: unknown) {
  pageStack.top?.life.close(result)
}

/** Leads to a path in place of everything that is open. */
export function goTo(path: string) {
  pageStack.replaceAll(path)
}

/** Opens a path over the present page; resolves when it closes. */
export function pushRoute(path: string, extra?: unknown): Promise<unknown> {
  return pageStack.openPath(path, extra)
}
