import { compareStructural } from 'mobx'
import { listOf, type Reader, record, wholeNumber } from '../../base/readers'
import { isGone } from '../../net/errors'
import { serverNow } from '../../net/serverClock'
import { logWarning } from '../../platform/log'
import { LargeStore } from '../../store/database'
import { session } from '../../store/session'
import type { Known } from './LoadState'

export interface KeptForm<S, A> {
  subject: Reader<S>
  answer: Reader<A>
  /** Whether an answer about the one holds for the other, too. */
  same?: (a: S, b: S) => boolean
  /** How many subjects are kept. */
  most?: number
  /** The answer is the same for every account, and for guests. */
  forEverybody?: boolean
}

interface Entry<S, A> {
  subject: S
  answer: A
  time: number
}

/**
 * The last answers of one kind, as the server gave them, for a start without a network. Each account sees only
 * its own, unless they are for everybody.
 */
export class KeptAnswers<S, A> {
  private readonly entries: Reader<Entry<S, A>[]>
  /** One change after the other, so that none writes over another's. */
  private last: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly name: string,
    private readonly form: KeptForm<S, A>,
    private readonly store: Pick<LargeStore<unknown>, 'get' | 'set'> = new LargeStore('lastAnswers'),
  ) {
    const { subject, answer } = form
    this.entries = listOf(record({ subject, answer, time: wholeNumber })) as typeof this.entries
  }

  /** Hands the answer on, and keeps it behind; forgets what the server no longer has. */
  async keep<T extends A>(subject: S, question: Promise<T>): Promise<T> {
    // Whoever asked gets it, also when another signs in before the answer is there.
    const { row } = this
    try {
      const answer = await question
      this.replace(row, subject, { subject, answer, time: serverNow() })
      return answer
    } catch (error) {
      if (isGone(error)) this.replace(row, subject)
      throw error
    }
  }

  forget(subject: S) {
    this.replace(this.row, subject)
  }

  private replace(row: string, subject: S, entry?: Entry<S, A>) {
    this.last = this.last.then(() => this.write(row, subject, entry)).catch(failedToKeep)
  }

  /** @param alike takes the answer about another subject when there is none about this one */
  async find(subject: S, alike = (_: S) => false): Promise<Known<A> | undefined> {
    const { row } = this
    await this.last
    const entries = await this.read(row)
    const found =
      entries.find(each => this.isSame(each.subject, subject)) ?? entries.find(each => alike(each.subject))
    return found && { value: found.answer, time: new Date(found.time) }
  }

  private async write(row: string, subject: S, entry?: Entry<S, A>) {
    const { most = 5 } = this.form
    // Where only one is kept, the former need not be read: it may hold thousands of places.
    const former = entry && most === 1 ? [] : await this.read(row)
    const others = former.filter(each => !this.isSame(each.subject, subject))
    await this.store.set(row, [...(entry ? [entry] : []), ...others].slice(0, most))
  }

  private async read(row: string) {
    return this.entries(await this.store.get(row)) ?? []
  }

  private isSame(a: S, b: S): boolean {
    return (this.form.same ?? compareStructural)(a, b)
  }

  private get row(): string {
    return this.form.forEverybody ? this.name : `${this.name}@${session.userId}`
  }
}

const failedToKeep = (error: unknown) => logWarning('保存最近的数据失败', error)
