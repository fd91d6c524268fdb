/*
 * Takes a request for a code from the click to the end of its wait. What the button shows is
 * derived, not stored: from the time at which each number last got its code, and from a clock
 * value that countDown moves on every second. Since the wait is looked up by the number typed at
 * the moment, another number can be asked for at once, and typing the first one again brings its
 * countdown back.
 */
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showToast, whileBusy } from '../../common/popups/toast'
import type { CaptchaPass } from '../../sdks/captcha'
import { awaitSms } from '../../sdks/sms'
import { sendSmsCode } from '../api'

const pause = 60_000

/** The code button: a captcha, the request, and a minute's wait before the same number gets another code. */
export class SmsCode {
  private readonly asking = new OneAtATime()
  private readonly sentAt = new Map<string, number>()
  /**
   * The getters count from this value instead of Date.now(), which no observer could follow.
   */
  private now = 0

  constructor(
    private readonly life: PageLife,
    private readonly solveCaptcha: () => Promise<CaptchaPass | undefined>,
    private readonly typedPhone: () => string,
  ) {
    makeModel<this, 'solveCaptcha' | 'typedPhone'>(this, { solveCaptcha: false, typedPhone: false })
  }

  get busy(): boolean {
    return this.asking.busy || this.sent
  }

  get sent(): boolean {
    return this.secondsLeft > 0
  }

  private get secondsLeft(): number {
    // A number without a code counts as sent infinitely long ago, which gives 0. One sent at
    // 100000 gives, at 130500, 29.5 seconds, rounded up to 30.
    const sentAt = this.sentAt.get(this.typedPhone().trim()) ?? Number.NEGATIVE_INFINITY
    return Math.max(0, Math.ceil((sentAt + pause - this.now) / 1000))
  }

  get buttonText(): string {
    return this.sent ? `${this.secondsLeft}s` : '获取验证码'
  }

  async request() {
    if (this.busy) return
    const phone = this.typedPhone().trim()
    if (phone.length !== 11) return showToast('请输入正确的手机号')
    await this.asking.run(async () => {
      // Captcha and request take time, and the page may have closed meanwhile; then no countdown
      // starts.
      if ((await this.send(phone)) && this.life.open) this.beginPause(phone)
    })
  }

  private beginPause(phone: string) {
    this.sentAt.set(phone, Date.now())
    this.countDown()
    void awaitSms(phone, this.life.signal)
  }

  private async send(phone: string): Promise<boolean> {
    const pass = await this.solveCaptcha()
    if (!pass) return false
    const send = async (signal: AbortSignal) => {
      // The true tells a finished request from a falsy result of whileBusy, which starts no wait.
      await sendSmsCode(phone, pass, signal)
      return true
    }
    try {
      if (!(await whileBusy('发送验证码中...', send))) return false
    } catch (error) {
      showToast(errorText(error, '获取验证码失败，请重试'))
      // Perhaps only the answer got lost, and the message comes all the same.
      void awaitSms(phone, this.life.signal)
      return false
    }
    showToast('验证码已发送')
    return true
  }

  private countDown() {
    this.now = Date.now()
    // Ticks until the latest wait of all numbers is over, whichever number is typed now.
    const latest = Math.max(...this.sentAt.values())
    if (latest + pause > this.now) this.life.after(1000, this.countDown)
  }
}
