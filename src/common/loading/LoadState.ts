import { observableRef } from 'mobx'
import type { PageLife } from '../../navigation/PageLife'
import { requestErrorMessage } from '../../net/userTexts'
import { makeModel } from '../model'
import { showToast } from '../overlays/toast'
import { Latest } from './latest'

export const loadFailedText = '请求失败，请稍后重试'

export const errorText = (error: unknown, fallback = loadFailedText) => requestErrorMessage(error, fallback)

/** What a page loads: first with a visible wait, a failure and another try; later quietly. */
export class LoadState<T> {
  value?: T
  status: 'loading' | 'loaded' | 'failed' = 'loading'
  /** Why the last load failed, for the user. */
  message?: string
  private running = Promise.resolve()
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly load: (signal: AbortSignal) => Promise<T>,
  ) {
    this.latest = new Latest(life)
    makeModel<this, 'running' | 'latest' | 'load'>(this, {
      value: observableRef,
      running: false,
      latest: false,
      load: false,
    })
    void this.reload()
  }

  /** Drops what is shown and loads visibly: the first time, after "重试", or for another subject. */
  reload(): Promise<void> {
    this.value = undefined
    this.status = 'loading'
    this.message = undefined
    this.running = this.ask(error => {
      this.status = 'failed'
      this.message = errorText(error)
    })
    return this.running
  }

  /** Loads anew behind what is shown; a failure is only told in passing. A first load just goes on. */
  refresh(): Promise<void> {
    if (this.status === 'loading') return this.running
    if (this.status === 'failed') return this.reload()
    return this.ask(error => showToast(errorText(error)))
  }

  /** Shows a newer state of the same thing, such as after a tap on "收藏". What is still on its way is older. */
  show(value: T) {
    this.latest.cancel()
    this.take(value)
  }

  private ask(failed: (error: unknown) => void): Promise<void> {
    return this.latest.run(this.load, value => this.take(value), failed)
  }

  private take(value: T) {
    this.value = value
    this.status = 'loaded'
  }
}
