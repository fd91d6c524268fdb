import { compareStructural } from 'mobx'
import { listOf, type Reader, record, wholeNumber } from '../../base/readers'
import { fetchData } from '../../net/answer'
import { type ApiResult, isGone } from '../../net/errors'
import { trueNow } from '../../net/serverClock'
import { logWarning } from '../../platform/log'
import { LargeStore } from '../../store/database'
import { guestId, session } from '../../store/session'
import type { Known } from './LoadState'

interface Options<S> {
  /** The answer is the same for every account, and for guests. Else each account sees only its own. */
  forEverybody?: boolean
  /** Whether an answer about the one holds for the other, too. */
  same?: (a: S, b: S) => boolean
}

interface Entry<S> {
  subject: S
  answer: unknown
  time: number
}

/** Those of an account are in rows whose names end with `ownedBy`. */
export const lastAnswers = new LargeStore<unknown>('lastAnswers')
export const ownedBy = (userId: string) => `@${userId}`

/** A question to the server that pages ask about many subjects. Without a network its last answers are still there. */
export class KeptQuestion<S, T> {
  private readonly entries: Reader<Entry<S>[]>
  /** One change after the other, so that none writes over another's. */
  private last: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly name: string,
    subject: Reader<S>,
    private readonly read: Reader<T>,
    /** How many subjects are kept. */
    private readonly most: number,
    private readonly options: Options<S> = {},
    private readonly store: Pick<LargeStore<unknown>, 'get' | 'set'> = lastAnswers,
  ) {
    // An answer that there is nothing may be null.
    const answer: Reader<unknown> = value => value ?? null
    this.entries = listOf(record({ subject, answer, time: wholeNumber })) as typeof this.entries
  }

  /** @param failed says what did not work */
  ask(subject: S, call: Promise<ApiResult>, failed: string): Promise<T> {
    return this.keep(subject, fetchData(call, this.read, failed), async () => (await call).data)
  }

  /**
   * For an answer that is put together from several calls. Hands it on, and keeps it behind; forgets what the server
   * no longer has.
   * @param asSent what is kept, in a form that the question's reader takes
   */
  async keep(subject: S, asked: Promise<T>, asSent: () => unknown = () => asked): Promise<T> {
    const { row } = this
    // Whoever has lost his login meanwhile got the answer that a guest gets. That of an account which asked is its own,
    // also when another signs in before it is there.
    const isTheirs = () => session.userId !== guestId || row === this.row
    try {
      const answer = await asked
      const sent = await asSent()
      if (isTheirs()) this.replace(row, subject, { subject, answer: sent, time: trueNow() })
      return answer
    } catch (error) {
      if (isGone(error) && isTheirs()) this.replace(row, subject)
      throw error
    }
  }

  /** For what the user himself has taken away. */
  forget(subject: S) {
    this.replace(this.row, subject)
  }

  /** @param alike takes the answer about another subject when there is none about this one */
  readonly known = async (subject: S, alike = (_: S) => false): Promise<Known<T> | undefined> => {
    const { row } = this
    await this.last
    const entries = await this.readRow(row)
    const found =
      entries.find(each => this.isSame(each.subject, subject)) ?? entries.find(each => alike(each.subject))
    const value = found && this.read(found.answer)
    return found && value !== undefined ? { value, time: new Date(found.time) } : undefined
  }

  private replace(row: string, subject: S, entry?: Entry<S>) {
    this.last = this.last.then(() => this.write(row, subject, entry)).catch(failedToKeep)
  }

  private async write(row: string, subject: S, entry?: Entry<S>) {
    // Where only one is kept, the former need not be read: it may hold thousands of places.
    const former = entry && this.most === 1 ? [] : await this.readRow(row)
    const others = former.filter(each => !this.isSame(each.subject, subject))
    await this.store.set(row, [...(entry ? [entry] : []), ...others].slice(0, this.most))
  }

  private async readRow(row: string) {
    return this.entries(await this.store.get(row)) ?? []
  }

  private isSame(a: S, b: S): boolean {
    return (this.options.same ?? compareStructural)(a, b)
  }

  private get row(): string {
    return this.options.forEverybody ? this.name : this.name + ownedBy(session.userId)
  }
}

/** For an account that is gone for good. */
export const forgetAnswersFor = (userId: string) =>
  lastAnswers.removeAll(row => row.endsWith(ownedBy(userId)))

const failedToKeep = (error: unknown) => logWarning('保存最近的数据失败', error)
