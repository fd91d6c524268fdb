import { record } from '../../src/base/readers'
import { judged } from '../../src/shared/sky/judgement'
import { warningToday } from '../../src/shared/sky/warnings'

/** What a page warns of when it shows this answer. */
export const toldWarning = (answer: unknown, now: number) =>
  warningToday(record(judged)(answer)?.dangers ?? [], new Date(now))
