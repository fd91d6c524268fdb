import { errorText } from '../../common/loading/LoadState'
import { makeModel } from '../../common/model'
import { showLoadingOverlay, showToast } from '../../common/overlays/toast'
import type { PageLife } from '../../navigation/PageLife'
import type { CaptchaPass } from '../../platform/services/captcha'
import { awaitSms } from '../../platform/services/sms'
import { sendSmsCode } from '../api'

const pause = 60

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
    const accepted = await this.send(phone)
    if (accepted && this.life.open) this.countDown(Date.now() + pause * 1000)
    else this.free()
  }

  private async send(phone: string): Promise<boolean> {
    const pass = await this.solveCaptcha()
    if (!pass) return false
    const hide = showLoadingOverlay('发送验证码中...')
    try {
      await sendSmsCode(phone, pass)
      showToast('验证码已发送')
      void awaitSms(phone, this.life.signal)
      return true
    } catch (error) {
      showToast(errorText(error, '获取验证码失败，请重试'))
      return false
    } finally {
      hide()
    }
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
