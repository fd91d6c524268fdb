import { randomBytes } from 'node:crypto'
import { minuteMs } from '../src/base/chinaTime'
import { ExpiringMap } from './ExpiringMap'

/** What one side hands out and takes back once, within five minutes: upload tokens, captcha answers, codes. */
export class OneTimeTokens<T> {
  private readonly given: ExpiringMap<T>

  constructor(now: () => number) {
    this.given = new ExpiringMap(now, 5 * minuteMs)
  }

  give(value: T): string {
    const token = randomBytes(24).toString('base64url')
    this.given.set(token, value)
    return token
  }

  /** Nothing for a token that is used, too old or made up. */
  redeem = (token = ''): T | undefined => this.given.takeOut(token)
}
