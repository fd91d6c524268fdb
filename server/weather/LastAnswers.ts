import { LRUCache } from 'lru-cache'
import { hourMs, minuteMs } from '../../src/base/chinaTime'

/** How often a question is asked anew as a rule, and how soon after a failure. */
const fresh = hourMs
const afterFailure = 10 * minuteMs

/** From then on the last answer is old, and after a day it is none any more. */
const old = 6 * hourMs
const lasting = 24 * hourMs

/** Milliseconds that a page waits. An answer that takes longer is there for the next one. */
const patience = 3000

interface Question<T> {
  asked: number
  running?: Promise<void>
  hasFailed?: boolean
  answer?: { value: T; time: number }
}

/** What a service outside has told, for everybody who asks the same. */
export class LastAnswers<T extends object> {
  private readonly questions: LRUCache<string, Question<T>>
  /** Told once, however many questions fail for it. */
  private trouble = ''

  constructor(
    private readonly service: string,
    private readonly now: () => number,
    most: number,
  ) {
    this.questions = new LRUCache({ max: most })
  }

  /** Nothing when the service has been silent for long. */
  async to(
    subject: string,
    ask: () => Promise<T>,
    often = fresh,
  ): Promise<{ value: T; isOld: boolean } | undefined> {
    const question = this.questions.get(subject) ?? { asked: Number.NEGATIVE_INFINITY }
    this.questions.set(subject, question)
    const age = this.now() - question.asked
    if (!question.running && age >= (question.hasFailed ? afterFailure : often)) {
      question.asked = this.now()
      question.running = this.ask(question, ask)
    }
    const waited = this.now() - question.asked
    if (question.running && waited < patience)
      await Promise.race([question.running, pause(patience - waited)])
    const { answer } = question
    const silence = answer ? this.now() - answer.time : lasting
    return answer && silence < lasting ? { value: answer.value, isOld: silence >= old } : undefined
  }

  private async ask(question: Question<T>, ask: () => Promise<T>) {
    try {
      question.answer = { value: await ask(), time: this.now() }
      question.hasFailed = false
      this.trouble = ''
    } catch (error) {
      question.hasFailed = true
      const { message } = error as Error
      if (message !== this.trouble) console.error(`${this.service} fails:`, message)
      this.trouble = message
    }
    question.running = undefined
  }
}

const pause = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds).unref())
