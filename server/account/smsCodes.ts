import { randomInt } from 'node:crypto'
import { dayMs, minuteMs } from '../../src/base/chinaTime'
import { refuse } from '../answers'
import { Tally } from '../door/Tally'
import { ExpiringMap } from '../ExpiringMap'

/** Of one code. */
const mostTries = 5

/** In a day, for one number: else somebody could make its phone ring all night. */
const mostSent = 20

/**
 * In a day: with four digits a stranger would else be in within a day or two. Hundreds of members may share the line of
 * a mobile carrier, and mistype now and then.
 */
const mostWrong = { ofNumber: 20, ofLine: 100 }

interface Sent {
  code: string
  tries: number
  /** Those before it, which a slow network may deliver later. */
  replaced: readonly string[]
  /** Whether the account was made by it; missing until somebody has signed in. */
  isNew?: boolean
}

interface Asker {
  /** The phone's secret id. */
  client: string
  line: string
}

/**
 * One code a minute for a number; it works for five minutes and five tries, on the phone that asked for it. So a stranger
 * can neither use it nor use up its tries. It is used once, but a phone that has lost the answer may ask again for a minute.
 */
export class SmsCodes {
  private readonly sent: ExpiringMap<Sent>
  private readonly used: ExpiringMap<Sent>
  private readonly pauses: ExpiringMap<true>
  private readonly asked: Tally
  private readonly wrong: Tally

  constructor(now: () => number) {
    this.sent = new ExpiringMap(now, 5 * minuteMs)
    this.used = new ExpiringMap(now, minuteMs)
    this.pauses = new ExpiringMap(now, minuteMs)
    this.asked = new Tally(now, dayMs)
    this.wrong = new Tally(now, dayMs)
  }

  make(phone: string, { client, line }: Asker): string {
    this.refuseGuesses(phone, line)
    if (this.pauses.get(phone)) refuse('验证码发送过于频繁，请稍后再试')
    if (this.asked.of(phone) >= mostSent) refuse('今天发往这个号码的验证码太多，请明天再试')
    this.asked.add(phone)
    const code = String(randomInt(10_000)).padStart(4, '0')
    this.pauses.set(phone, true)
    const key = `${phone} ${client}`
    const last = this.sent.get(key)
    this.used.takeOut(key)
    this.sent.set(key, { code, tries: 0, replaced: last ? [...last.replaced, last.code] : [] })
    return code
  }

  /** Gives the notes of the code that was used, the same for each time. */
  check(phone: string, { client, line }: Asker, code: string): Pick<Sent, 'isNew'> {
    this.refuseGuesses(phone, line)
    const key = `${phone} ${client}`
    const sent = this.sent.get(key) ?? this.used.get(key)
    if (!sent || sent.tries >= mostTries) refuse('验证码已失效，请重新获取')
    if (code !== sent.code && sent.replaced.includes(code)) refuse('这是之前的验证码，请输入最新收到的')
    sent.tries++
    if (sent.code !== code) {
      for (const name of [phone, line]) this.wrong.add(name)
      refuse('验证码错误')
    }
    if (this.sent.takeOut(key)) this.used.set(key, sent)
    return sent
  }

  private refuseGuesses(phone: string, line: string) {
    if (this.wrong.of(line) >= mostWrong.ofLine) refuse('当前网络验证码错误次数过多，请换个网络再试')
    if (this.wrong.of(phone) >= mostWrong.ofNumber) refuse('验证码错误次数过多，请明天再试')
  }
}
