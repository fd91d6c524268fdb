import type { Reader } from '../../base/readers'
import { fetchData } from '../../net/answer'
import type { ApiResult } from '../../net/errors'
import { KeptAnswers, type KeptForm } from './KeptAnswers'
import type { Known } from './LoadState'

/** A question to the server that pages ask about many subjects. Without a network its last answers are still there. */
export class KeptQuestion<S, T> {
  private readonly answers: KeptAnswers<S, unknown>

  constructor(
    name: string,
    subject: Reader<S>,
    private readonly read: Reader<T>,
    /** How many subjects are kept. */
    most: number,
    { forEverybody, same }: Pick<KeptForm<S, unknown>, 'forEverybody' | 'same'> = {},
  ) {
    this.answers = new KeptAnswers(name, { subject, answer: value => value, most, forEverybody, same })
  }

  /** @param failed says what did not work */
  async ask(subject: S, call: Promise<ApiResult>, failed: string): Promise<T> {
    let told: T | undefined
    const asSent = (answer: unknown) => {
      told = this.read(answer)
      return told === undefined ? undefined : answer
    }
    await this.answers.keep(subject, fetchData(call, asSent, failed))
    return told!
  }

  /** For what the user himself has taken away. */
  forget(subject: S) {
    this.answers.forget(subject)
  }

  /** @param alike takes the answer about another subject when there is none about this one */
  readonly find = async (subject: S, alike?: (other: S) => boolean): Promise<Known<T> | undefined> => {
    const last = await this.answers.find(subject, alike)
    const value = last && this.read(last.value)
    return last && value !== undefined ? { value, time: last.time } : undefined
  }

  readonly known = (subject: S) => this.find(subject)
}
