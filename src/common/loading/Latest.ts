import { runInAction } from 'mobx'
import type { PageLife } from '../PageLife'

/**
 * Answers only the newest request. A newer one aborts the older, whose answer is dropped however late it
 * comes; so does the end of the page.
 */
export class Latest {
  private current?: AbortController

  constructor(private readonly life: PageLife) {}

  async run<T>(
    request: (signal: AbortSignal) => Promise<T>,
    answered: (answer: T) => void,
    failed?: (error: unknown) => void,
  ): Promise<void> {
    this.current?.abort()
    const mine = new AbortController()
    this.current = mine
    const signal = AbortSignal.any([mine.signal, this.life.signal])
    if (signal.aborted) return
    try {
      const answer = await request(signal)
      if (!signal.aborted) runInAction(() => answered(answer))
    } catch (error) {
      if (signal.aborted) return
      if (!failed) throw error
      runInAction(() => failed(error))
    }
  }

  cancel() {
    this.current?.abort()
  }
}
