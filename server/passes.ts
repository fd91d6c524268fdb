import { randomBytes } from 'node:crypto'
import { minuteMs } from '../src/base/chinaTime'
import { ShortMemory } from './ShortMemory'

/** What one side hands out and takes back once, within five minutes: upload tokens, captcha passes, codes. */
export class Passes<T> {
  private readonly given: ShortMemory<T>

  constructor(now: () => number) {
    this.given = new ShortMemory(now, 5 * minuteMs)
  }

  give(value: T): string {
    const pass = randomBytes(24).toString('base64url')
    this.given.set(pass, value)
    return pass
  }

  /** Nothing for a pass that is used, too old or made up. */
  redeem = (pass = ''): T | undefined => this.given.takeOut(pass)
}
