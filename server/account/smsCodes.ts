import { randomInt } from 'node:crypto'
import { minuteMs } from '../../src/base/chinaTime'
import { refuse } from '../answers'
import { ExpiringMap } from '../ExpiringMap'

const mostTries = 5

/**
 * One code a minute for a number; it works once, for five minutes and five tries, on the phone that asked for it.
 * So a stranger can neither use it nor use up its tries.
 */
export class SmsCodes {
  private readonly sent: ExpiringMap<{ code: string; tries: number }>
  private readonly pauses: ExpiringMap<true>

  constructor(now: () => number) {
    this.sent = new ExpiringMap(now, 5 * minuteMs)
    this.pauses = new ExpiringMap(now, minuteMs)
  }

  make(phone: string, client: string): string {
    if (this.pauses.get(phone)) refuse('验证码发送过于频繁，请稍后再试')
    const code = String(randomInt(10_000)).padStart(4, '0')
    this.pauses.set(phone, true)
    this.sent.set(`${phone} ${client}`, { code, tries: 0 })
    return code
  }

  check(phone: string, client: string, code: string) {
    const key = `${phone} ${client}`
    const sent = this.sent.get(key)
    if (!sent || sent.tries >= mostTries) refuse('验证码已失效，请重新获取')
    sent.tries++
    if (sent.code !== code) refuse('验证码错误')
    this.sent.takeOut(key)
  }
}
