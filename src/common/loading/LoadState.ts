import { makeAutoObservable, observableRef } from 'mobx'
import type { PageLife } from '../../navigation/PageLife'
import { requestErrorMessage } from '../../net/userTexts'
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
  refreshing = false
  private readonly latest: Latest

  constructor(
    life: PageLife,
    private readonly load: (signal: AbortSignal) => Promise<T>,
  ) {
    this.latest = new Latest(life)
    makeAutoObservable<this, 'latest' | 'load'>(this, { value: observableRef, latest: false, load: false })
    void this.reload()
  }

  /** Drops what is shown and loads visibly: the first time, after "重试", or for another subject. */
  reload(): Promise<void> {
    this.value = undefined
    this.status = 'loading'
    this.message = undefined
    this.refreshing = false
    return this.latest.run(
      this.load,
      value => this.show(value),
      error => {
        this.status = 'failed'
        this.message = errorText(error)
      },
    )
  }

  /** Loads anew behind what is shown; a failure is only told in passing. */
  refresh(): Promise<void> {
    if (this.status !== 'loaded') return this.reload()
    this.refreshing = true
    return this.latest.run(
      this.load,
      value => this.show(value),
      error => {
        this.refreshing = false
        showToast(errorText(error))
      },
    )
  }

  /** Replaces the value by a newer state of the same thing, such as after a tap on "收藏". */
  show(value: T) {
    this.value = value
    this.status = 'loaded'
    this.refreshing = false
  }
}
