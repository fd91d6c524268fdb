import { runInAction } from 'mobx'
import { makeModel } from '../base/model'
import { Latest } from '../common/loading/Latest'
import type { PageLife } from '../common/PageLife'
import { fetchReply } from '../net/fetchReply'
import { whenNetworkReturns } from '../net/networkReturn'
import { requestErrorMessage, statusErrorMessage } from '../net/userTexts'
import { holdBackKeyAnew } from '../platform/backKey'
import { isOwnAddress } from './addresses'
import { canBeFramed } from './canBeFramed'

export class InAppWebModel {
  status: 'asking' | 'loading' | 'shown' | 'failed' = 'asking'
  /** Why the page could not be loaded, for the user. */
  message?: string
  /** Raised with every load, so that the frame starts anew. */
  attempt = 0
  /** Where a link has led since, if the page there tells. */
  private followed?: string = undefined
  private readonly latest: Latest

  constructor(
    life: PageLife,
    public address: string,
  ) {
    this.latest = new Latest(life)
    makeModel(this)
    life.onEnd(whenNetworkReturns(this.tryAgain))
    void this.reload()
  }

  private tryAgain() {
    if (this.status === 'failed') void this.reload()
  }

  /** A frame doesn't tell of failures, so our own pages are asked for first. */
  reload(): Promise<void> {
    this.address = this.followed ?? this.address
    this.status = 'asking'
    this.message = undefined
    return this.latest.run(
      async signal => {
        if (isOwnAddress(this.address)) await askFor(this.address, signal)
      },
      () => {
        this.attempt++
        this.status = 'loading'
        if (!isOwnAddress(this.address)) void this.watchForeign(this.attempt)
      },
      error => {
        this.status = 'failed'
        this.message = requestErrorMessage(error, '未知错误')
      },
    )
  }

  private async watchForeign(attempt: number) {
    if ((await canBeFramed(this.address)) || attempt !== this.attempt) return
    runInAction(() => {
      this.status = 'failed'
      this.message = '这个网页打不开，或不允许在应用内显示'
    })
  }

  opened(address: string) {
    this.followed = address
  }

  loaded() {
    if (this.status === 'shown') holdBackKeyAnew()
    if (this.status === 'loading') this.status = 'shown'
  }
}

/** Another origin may keep its answer from us, but we still learn whether there is one. */
async function askFor(address: string, signal: AbortSignal) {
  const { status } = await fetchReply(address, { signal, mode: 'no-cors' })
  if (status >= 400) throw new Error(statusErrorMessage('网页暂时打不开', '', status))
}
