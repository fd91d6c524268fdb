import { createContext, type RefObject, useContext, useState } from 'react'

/**
 * Lasts from the opening of a page to its end. What the page starts is registered here and ends with it, so that no
 * timer, listener or late answer is left over.
 */
export class PageLife {
  private readonly ending = new AbortController()
  private readonly shownAgain = new Set<() => void>()
  private backHandlers: (() => boolean)[] = []

  constructor(private readonly closePage: (result?: unknown) => void = () => {}) {}

  /** Aborted when the page closes. */
  get signal(): AbortSignal {
    return this.ending.signal
  }

  get open(): boolean {
    return !this.ending.signal.aborted
  }

  onEnd(undo: () => void) {
    if (this.open) this.signal.addEventListener('abort', undo, { once: true })
    else undo()
  }

  /**
   * Runs each time that a page above this one has closed, its tab was chosen again, or the user is back in
   * the app after a while.
   */
  onShownAgain(run: () => void) {
    this.shownAgain.add(run)
  }

  /**
   * The page's own answer to the back key; true means that it is done. The last handler is asked first. Gives
   * the way to take it back.
   */
  onBack(handler: () => boolean): () => void {
    this.backHandlers = [handler, ...this.backHandlers]
    return () => {
      this.backHandlers = this.backHandlers.filter(each => each !== handler)
    }
  }

  /** The back key does this instead of closing the page. Gives the way to take it back. */
  leaveBy(leave: () => unknown): () => void {
    return this.onBack(() => {
      void leave()
      return true
    })
  }

  after(milliseconds: number, run: () => void) {
    if (!this.open) return
    const cancel = () => clearTimeout(timer)
    const timer = setTimeout(() => {
      // The main screen lives as long as the app: what has run must not pile up on it.
      this.signal.removeEventListener('abort', cancel)
      run()
    }, milliseconds)
    this.onEnd(cancel)
  }

  every(milliseconds: number, run: () => void) {
    if (!this.open) return
    const timer = setInterval(run, milliseconds)
    this.onEnd(() => clearInterval(timer))
  }

  /** Closes the page, and hands the result to whoever opened it. */
  close(result?: unknown) {
    if (this.open) this.closePage(result)
  }

  /** Called by the page stack and the tabs, which decide how long a page lasts. */
  end() {
    this.ending.abort()
  }

  showAgain() {
    for (const run of this.shownAgain) run()
  }

  handleBack(): boolean {
    return this.backHandlers.some(handler => handler())
  }
}

const PageLifeContext = createContext<PageLife | undefined>(undefined)
export const PageLifeProvider = PageLifeContext.Provider

export function usePageLife(): PageLife {
  const life = useContext(PageLifeContext)
  if (!life) throw new Error('This view stands outside of any page')
  return life
}

/** The element to which a page's sheets are added, so that a page which opens above covers them, too. */
export const PageScreenContext = createContext<RefObject<HTMLElement | null>>({ current: null })

/** The page's model, made once and kept until the page closes. */
export function usePageModel<M>(make: (life: PageLife) => M): M {
  const life = usePageLife()
  const [model] = useState(() => make(life))
  return model
}
