import { randomInt } from 'node:crypto'
import { refuse } from '../api'

const lifetime = 5 * 60_000
const pause = 60_000
const mostTries = 5

interface SentCode {
  code: string
  sentAt: number
  tries: number
}

/** One code a minute for a number; it works once, for five minutes and five tries. */
export class SmsCodes {
  private readonly sent = new Map<string, SentCode>()

  constructor(private readonly now: () => number) {}

  make(phone: string): string {
    const last = this.sent.get(phone)
    if (last && this.now() - last.sentAt < pause) refuse('验证码发送过于频繁，请稍后再试')
    const code = String(randomInt(10_000)).padStart(4, '0')
    this.sent.set(phone, { code, sentAt: this.now(), tries: 0 })
    return code
  }

  check(phone: string, code: string) {
    const sent = this.sent.get(phone)
    const holds = sent && this.now() - sent.sentAt < lifetime && sent.tries < mostTries
    if (!holds) refuse('验证码已失效，请重新获取')
    sent.tries++
    if (sent.code !== code) refuse('验证码错误')
    sent.tries = mostTries
  }
}
