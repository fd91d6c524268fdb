import { randomInt } from 'node:crypto'
import { dayMs, minuteMs } from '../../src/base/chinaTime'
import { refuse } from '../answers'
import { Tally } from '../door/Tally'
import { ExpiringMap } from '../ExpiringMap'
import type { KnownPhones } from './KnownPhones'

/** Of one code. */
const mostTries = 5

/**
 * Wrong codes in a day: with four digits a stranger would else be in within a day or two, whatever phones he takes.
 * Hundreds of members may share the line of a mobile carrier, and mistype now and then.
 */
const mostWrong = { ofKnownPhone: 10, ofNumber: 10, ofLine: 100 }

/** Those of a number that are left afterwards, one for each code, as its owner may have a new phone. */
const mostLate = { ofLine: 3, ofNumber: 50 }

/**
 * Codes in a day for one number that a known phone asks for, and as many from all others behind one line: else somebody
 * could make its phone ring all night.
 */
const mostSent = 20

interface Asker {
  /** The phone's secret id. */
  client: string
  line: string
}

/**
 * One code a minute for a number; it works once, for five minutes and five tries, on the phone that asked for it.
 * So a stranger can neither use it nor use up its tries. Phones on which its owner has signed in have limits of their
 * own, or strangers would lock him out; past those they count as strange, as he may have signed in on a friend's.
 */
export class SmsCodes {
  private readonly sent: ExpiringMap<{ code: string; tries: number }>
  private readonly pauses: ExpiringMap<true>
  private readonly asked: Tally
  private readonly wrong: Tally

  constructor(
    private readonly knownPhones: KnownPhones,
    now: () => number,
  ) {
    this.sent = new ExpiringMap(now, 5 * minuteMs)
    this.pauses = new ExpiringMap(now, minuteMs)
    this.asked = new Tally(now, dayMs)
    this.wrong = new Tally(now, dayMs)
  }

  make(phone: string, asker: Asker): string {
    this.limits(phone, asker)
    if (this.pauses.get(phone)) refuse('验证码发送过于频繁，请稍后再试')
    const { client, line } = asker
    const counted = [...(this.knownPhones.has(phone, client) ? [client] : []), line]
      .map(by => `${phone} ${by}`)
      .find(by => this.asked.of(by) < mostSent)
    this.asked.add(counted ?? refuse('今天发往这个号码的验证码太多，请明天再试'))
    const code = String(randomInt(10_000)).padStart(4, '0')
    this.pauses.set(phone, true)
    this.sent.set(`${phone} ${client}`, { code, tries: 0 })
    return code
  }

  check(phone: string, asker: Asker, code: string) {
    const { tries, counted } = this.limits(phone, asker)
    const key = `${phone} ${asker.client}`
    const sent = this.sent.get(key)
    if (!sent || sent.tries >= tries) refuse('验证码已失效，请重新获取')
    sent.tries++
    if (sent.code !== code) {
      for (const name of counted) this.wrong.add(name)
      refuse('验证码错误')
    }
    this.sent.takeOut(key)
    this.wrong.forget(key)
  }

  /** How many tries each code has, and under which names a wrong one counts. */
  private limits(phone: string, { client, line }: Asker): { tries: number; counted: string[] } {
    const [known, late] = [`${phone} ${client}`, `${phone} ${line}`]
    if (this.wrong.of(known) < mostWrong.ofKnownPhone && this.knownPhones.has(phone, client))
      return { tries: mostTries, counted: [known, line] }
    if (this.wrong.of(line) >= mostWrong.ofLine) refuse('当前网络验证码错误次数过多，请换个网络再试')
    const ofNumber = this.wrong.of(phone)
    if (ofNumber < mostWrong.ofNumber) return { tries: mostTries, counted: [phone, line] }
    if (this.wrong.of(late) >= mostLate.ofLine || ofNumber >= mostWrong.ofNumber + mostLate.ofNumber)
      refuse('验证码错误次数过多，请明天再试')
    return { tries: 1, counted: [phone, line, late] }
  }
}
