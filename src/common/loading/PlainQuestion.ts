import { type Reader, text } from '../../base/readers'
import type { ApiResult } from '../../net/errors'
import { KeptQuestion } from './KeptQuestion'
import type { Known } from './LoadState'

const subject = 'all'

/** One without a subject, such as for all that the user follows. */
export class PlainQuestion<T> {
  private readonly question: KeptQuestion<string, T>

  constructor(name: string, read: Reader<T>, options?: { forEverybody?: boolean }) {
    this.question = new KeptQuestion(name, text, read, 1, options)
  }

  /** @param failed says what did not work */
  ask(call: Promise<ApiResult>, failed: string): Promise<T> {
    return this.question.ask(subject, call, failed)
  }

  /** For an answer that is put together from several calls. */
  keep(asked: Promise<T>): Promise<T> {
    return this.question.keep(subject, asked)
  }

  readonly known = () => this.question.known(subject)
}

/** For what says nothing when it cannot be loaded: without a network it is as the phone heard of it last. */
export async function orLast<T>(
  asked: Promise<T>,
  findLast: () => Promise<Known<T> | undefined>,
): Promise<T> {
  try {
    return await asked
  } catch (error) {
    const last = await findLast()
    if (!last) throw error
    return last.value
  }
}
