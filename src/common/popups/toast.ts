import { observableRef, when } from 'mobx'
import type { ReactNode } from 'react'
import { makeModel } from '../../base/model'
import { friendlyErrorText } from '../../net/userTexts'
import { pause } from '../pause'

export interface TopNotification {
  title: string
  body: string
  icon: ReactNode
  colour: string
}

/** A function for a text that changes with the progress of the work. */
type BusyMessage = string | (() => string)

/** What lies over any page. `PopupHost` draws it. */
class Popups {
  toast?: { text: string; key: number }
  notification?: TopNotification
  /** Busy popups by their own key: each is closed by whoever showed it. */
  busy: { key: number; message?: BusyMessage; cancel?: () => void }[] = []
  /** Busy popups up to this key are hidden while the user has to answer a question. */
  private restingUpTo = 0
  /** Messages up to this key wait while a question is open, which they would cover. */
  private waitingUpTo = 0
  private nextKey = 1

  constructor() {
    makeModel<this, 'nextKey'>(this, { notification: observableRef, nextKey: false })
  }

  get shownToast() {
    return this.toast && this.toast.key > this.waitingUpTo ? this.toast : undefined
  }

  get shownBusy() {
    return this.busy.findLast(({ key }) => key > this.restingUpTo)
  }

  get busyMessage(): string | undefined {
    const message = this.shownBusy?.message
    return typeof message === 'function' ? message() : message
  }

  showToast(text: string) {
    this.toast = { text: friendlyErrorText(text), key: this.nextKey++ }
  }

  /** What was said before a question. Gives the way to say it. */
  letToastWait(): () => void {
    const before = this.waitingUpTo
    this.waitingUpTo = this.nextKey++
    return () => this.endWait(before)
  }

  private endWait(before: number) {
    this.waitingUpTo = before
  }

  hideToast() {
    this.toast = undefined
  }

  showBusy(message?: BusyMessage, cancel?: () => void): () => void {
    const key = this.nextKey++
    this.busy.push({ key, message, cancel })
    return () => this.hideBusy(key)
  }

  /** Hides the busy popups until the user has answered a question on which their work waits. */
  async restBusyDuring(question: () => Promise<unknown>) {
    this.restingUpTo = this.nextKey
    try {
      await question()
    } finally {
      this.endRest()
    }
  }

  notify(notification?: TopNotification) {
    this.notification = notification
  }

  private endRest() {
    this.restingUpTo = 0
  }

  private hideBusy(key: number) {
    this.busy = this.busy.filter(each => each.key !== key)
  }
}

export const popups = new Popups()

export const showToast = (text: string) => popups.showToast(text)

/** Settled once the user has read what he is told about his own tap now, such as that he has signed in. */
export async function toastRead() {
  await pause(0)
  await when(() => !popups.toast)
}

export async function showToastNext(text: string) {
  await toastRead()
  showToast(text)
}

/** Covers the screen until the function that it gives is called. */
export const showLoadingOverlay = (message?: string) => popups.showBusy(message)

/** Covers the screen while a request runs. When the user breaks it off, it gives nothing. */
export async function whileBusy<T>(
  message: BusyMessage | undefined,
  request: (signal: AbortSignal) => Promise<T>,
): Promise<T | undefined> {
  const leaving = new AbortController()
  const hide = popups.showBusy(message, () => leaving.abort())
  try {
    return await request(leaving.signal)
  } catch (error) {
    if (leaving.signal.aborted) return undefined
    throw error
  } finally {
    hide()
  }
}

/** Explains a pending permission question at the top of the screen; stays until dismissed or replaced. */
export function showTopNotification(
  icon: ReactNode,
  message: string,
  { title = '权限申请', colour = '#2196f3' } = {},
) {
  popups.notify({ icon, title, body: `权限说明：${message}`, colour })
}

export const dismissTopNotification = () => popups.notify(undefined)
