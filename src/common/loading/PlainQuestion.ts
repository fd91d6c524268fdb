import { type Reader, text } from '../../base/readers'
import type { ApiResult } from '../../net/errors'
import { KeptQuestion } from './KeptQuestion'
import type { Known } from './LoadState'

const subject = 'all'

/** A `KeptQuestion` without a subject, such as for all that the user follows. */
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

/** For a part of a page that shows no failure of its own: when it can't be loaded, the last answer serves. */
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
