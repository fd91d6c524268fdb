import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { showToast, whileBusy } from '../../common/popups/toast'
import type { CaptchaPass } from '../../sdks/captcha'
import { awaitSms } from '../../sdks/sms'
import { sendSmsCode } from '../api'

const pause = 60

/** The last request, which a page that is opened again has to know: the server refuses a second one so soon. */
let last = { phone: '', pauseUntil: 0 }

/** The code button: a captcha, the request, and a minute's wait. */
export class SmsCode {
  /** From the tap to the end of the wait. */
  busy = false
  secondsLeft = 0

  constructor(
    private readonly life: PageLife,
    private readonly solveCaptcha: () => Promise<CaptchaPass | undefined>,
  ) {
    makeModel<this, 'life' | 'solveCaptcha'>(this, { life: false, solveCaptcha: false })
    if (last.pauseUntil > Date.now()) this.goOn()
  }

  get sent(): boolean {
    return this.secondsLeft > 0
  }

  get buttonText(): string {
    return this.sent ? `${this.secondsLeft}s` : '获取验证码'
  }

  async request(typed: string) {
    if (this.busy) return
    const phone = typed.trim()
    if (phone.length !== 11) return showToast('请输入正确的手机号')
    this.busy = true
    if (!(await this.send(phone))) return this.free()
    last = { phone, pauseUntil: Date.now() + pause * 1000 }
    if (this.life.open) this.goOn()
  }

  /** The next login begins anew. */
  done() {
    last = { phone: '', pauseUntil: 0 }
  }

  private goOn() {
    this.busy = true
    this.countDown(last.pauseUntil)
    void awaitSms(last.phone, this.life.signal)
  }

  private async send(phone: string): Promise<boolean> {
    const pass = await this.solveCaptcha()
    if (!pass) return false
    const send = async (signal: AbortSignal) => {
      await sendSmsCode(phone, pass, signal)
      return true
    }
    try {
      if (!(await whileBusy('发送验证码中...', send))) return false
    } catch (error) {
      showToast(errorText(error, '获取验证码失败，请重试'))
      return false
    }
    showToast('验证码已发送')
    return true
  }

  private countDown(until: number) {
    this.secondsLeft = Math.max(0, Math.ceil((until - Date.now()) / 1000))
    if (this.sent) this.life.after(1000, () => this.countDown(until))
    else this.free()
  }

  private free() {
    this.busy = false
  }
}
