import { compareStructural, observableRef, runInAction } from 'mobx'
import { minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { isGone } from '../../net/errors'
import { whenNetworkReturns } from '../../net/networkReturn'
import { trueNow } from '../../net/serverClock'
import { loadFailedText, requestErrorMessage } from '../../net/userTexts'
import { logWarning } from '../../platform/log'
import type { PageLife } from '../PageLife'
import { showToast } from '../popups/toast'
import { Latest } from './Latest'

export const errorText = (error: unknown, fallback = loadFailedText) => requestErrorMessage(error, fallback)

export const tell = (error: unknown) => showToast(errorText(error))

/** For failures of a load that the user hasn't asked for. */
export const sayNothing = () => undefined

/** An earlier answer, and when it came. */
export interface Known<T> {
  value: T
  time: Date
}

type Load<T, S> = (signal: AbortSignal, subject: S) => Promise<T>

export interface About<T, S> {
  /** What is asked about first; without a subject nothing is loaded yet. */
  subject: S | undefined
  /** What the phone has kept of an earlier visit. It shows until the answer comes. */
  known?(subject: S): Promise<Known<T> | undefined>
  /** For what the user works on, such as a form: nothing newer ever takes its place. */
  lasting?: boolean
}

/** Written as methods, so that a view can take the state of any subject. */
interface Source<T, S> {
  load(signal: AbortSignal, subject: S): Promise<T>
  known?(subject: S): Promise<Known<T> | undefined>
}

/** How many subjects are remembered while the page is open. */
const remembered = 10

/** What is older, such as from last night, is loaded anew when its page is shown again. */
export const isStale = (time?: Date) => time !== undefined && trueNow() - time.getTime() >= 10 * minuteMs

/**
 * What a page loads: first with a visible wait, a failure and another try; later quietly. It may be about a
 * subject that changes, such as a day, a species or a place: the value always belongs to the present subject.
 */
export class LoadState<T, S = unknown> {
  value?: T
  status: 'idle' | 'loading' | 'loaded' | 'failed' = 'idle'
  /** Why the last load failed, for the user. */
  message?: string
  /** It failed for good: others have taken away what was asked for. */
  isGone = false
  /** When the value came. */
  loadedAt?: Date
  /** The same, if that was earlier and nothing newer has come since. */
  since?: Date
  subject?: S
  /** Takes the place of `subject` as soon as its answer is there. */
  private next?: S
  private running = Promise.resolve()
  private readonly seen = new Map<string, Known<T>>()
  private readonly latest: Latest
  private readonly source: Source<T, S>

  constructor(life: PageLife, load: (signal: AbortSignal) => Promise<T>)
  constructor(life: PageLife, load: Load<T, S>, about: About<T, S>)
  constructor(
    life: PageLife,
    load: Load<T, S>,
    { subject, known, lasting = false }: About<T, S> = { subject: 'the only one' as S },
  ) {
    this.source = { load, known }
    this.latest = new Latest(life)
    const plain = { running: false, seen: false, latest: false, source: false } as const
    makeModel<this, keyof typeof plain | 'next'>(this, {
      ...plain,
      value: observableRef,
      subject: observableRef,
      next: observableRef,
    })
    if (!lasting) life.onShownAgain(this.refreshStale)
    life.onEnd(whenNetworkReturns(this.catchUp))
    void this.turnTo(subject)
  }

  /** Goes on with another subject. What is known of it shows at once, else that it loads. */
  turnTo(subject: S | undefined): Promise<void> {
    if (this.status !== 'failed' && compareStructural(subject, this.chosen)) return this.running
    this.subject = subject
    return this.reload()
  }

  /** What the user chose last: its value is shown or on its way. */
  get chosen(): S | undefined {
    return this.next ?? this.subject
  }

  /**
   * Goes on with another subject, but leaves what is shown until the answer is there, and for good when none comes:
   * for a page of which the subject only changes a part, such as the period of a curve.
   */
  moveTo(subject: S): Promise<void> {
    if (compareStructural(subject, this.chosen)) return this.running
    if (this.value === undefined || this.seen.has(JSON.stringify(subject))) return this.turnTo(subject)
    this.next = subject
    this.running = this.latest.run(
      signal => this.loadOrFind(signal, subject),
      found => {
        this.next = undefined
        this.subject = subject
        if (found.time) this.showKnown({ value: found.value, time: found.time })
        else this.accept(found.value)
      },
      error => {
        this.next = undefined
        tell(error)
      },
    )
    return this.running
  }

  /** Drops what is shown and loads visibly: the first time, after "重试", or for another subject. */
  reload(): Promise<void> {
    const { subject } = this
    this.next = undefined
    this.value = undefined
    this.loadedAt = undefined
    this.since = undefined
    this.message = undefined
    this.isGone = false
    this.status = subject === undefined ? 'idle' : 'loading'
    this.latest.cancel()
    this.running = subject === undefined ? Promise.resolve() : this.loadFirst(subject)
    return this.running
  }

  /** For the user, who asks for the newest: loads behind what is shown. A failure is only told in passing. */
  refresh(): Promise<void> {
    return this.loadBehind(tell)
  }

  /** For the page by itself. Nobody has asked, so a failure only shows in the content's age. */
  renew(): Promise<void> {
    return this.loadBehind(sayNothing)
  }

  /** A first load just goes on. */
  private loadBehind(failed: (error: unknown) => void): Promise<void> {
    const { status, subject } = this
    if (subject === undefined || status === 'loading' || this.next !== undefined) return this.running
    if (status === 'failed') return this.reload()
    return this.ask(
      signal => this.source.load(signal, subject),
      error => {
        if (isStale(this.loadedAt)) this.since = this.loadedAt
        failed(error)
      },
    )
  }

  /** Also for parts that are not shown: a page may show them only once all its loads have succeeded. */
  private catchUp() {
    if (this.status === 'failed' || this.since) void this.renew()
  }

  private refreshStale() {
    if (isStale(this.loadedAt)) void this.renew()
  }

  /**
   * Shows what is known from elsewhere, such as after a tap on "收藏" or from a list that was chosen from. What is
   * still on its way is older.
   */
  show(value: T, subject = this.subject) {
    this.latest.cancel()
    this.next = undefined
    this.subject = subject
    this.accept(value)
  }

  private loadFirst(subject: S): Promise<void> {
    const before = this.seen.get(JSON.stringify(subject))
    if (before) this.showKnown(before)
    return this.ask(
      async signal => {
        const lookedUp = this.lookUp(subject, signal)
        try {
          return await this.source.load(signal, subject)
        } catch (error) {
          await lookedUp
          throw error
        }
      },
      error => {
        this.message = errorText(error)
        if (this.value === undefined) this.status = 'failed'
      },
    )
  }

  /** What the phone has kept answers when the server does not. */
  private async loadOrFind(signal: AbortSignal, subject: S): Promise<{ value: T; time?: Date }> {
    try {
      return { value: await this.source.load(signal, subject) }
    } catch (error) {
      const found = signal.aborted ? undefined : await this.source.known?.(subject)
      if (!found) throw error
      return found
    }
  }

  private async lookUp(subject: S, signal: AbortSignal) {
    try {
      const found = this.status === 'loading' ? await this.source.known?.(subject) : undefined
      if (!found || signal.aborted || this.status !== 'loading') return
      runInAction(() => this.showKnown(found))
    } catch (error) {
      logWarning('读取上次的数据失败', error)
    }
  }

  private ask(load: (signal: AbortSignal) => Promise<T>, failed: (error: unknown) => void): Promise<void> {
    return this.latest.run(
      load,
      value => this.accept(value),
      error => (isGone(error) ? this.drop(error) : failed(error)),
    )
  }

  /** What no longer exists on the server must not stay on the page either. */
  private drop(error: unknown) {
    this.seen.delete(JSON.stringify(this.subject))
    this.value = undefined
    this.loadedAt = undefined
    this.since = undefined
    this.message = errorText(error)
    this.isGone = true
    this.status = 'failed'
  }

  private accept(value: T) {
    this.value = value
    this.loadedAt = new Date(trueNow())
    this.since = undefined
    this.message = undefined
    this.status = 'loaded'
    const subject = JSON.stringify(this.subject)
    this.seen.delete(subject)
    this.seen.set(subject, { value, time: this.loadedAt })
    const [oldest] = this.seen.keys()
    if (this.seen.size > remembered && oldest !== undefined) this.seen.delete(oldest)
  }

  private showKnown({ value, time }: Known<T>) {
    this.value = value
    this.loadedAt = time
    this.since = time
    this.status = 'loaded'
  }
}
