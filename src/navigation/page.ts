import type { ComponentType } from 'react'
import { untouchedMoment } from '../common/untouchedMoment'

/**
 * A page that is loaded when it is first opened; made by `page()` in a feature's `pages.ts`, and for a kind of place
 * in `waters/openPlace.ts`.
 */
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

  /** Exists only as a type, for `push`. */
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
    await untouchedMoment()
    if (signal.aborted) return
    await handle.load().catch(() => undefined)
  }
}
