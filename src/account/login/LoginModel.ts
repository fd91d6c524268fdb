/*
 * Holds what is typed and ticked on the login page and leads three ways of signing in, by code, by
 * one tap and by WeChat, along the same path. Each obtains consent first and then goes through
 * `signIn`, which lets one login run at a time, reports the outcome and leaves the page. The typed
 * number outlives the model, so a page opened again starts with it, until a login succeeds.
 */
import { makeModel } from '../../base/model'
import { errorText } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showToast, whileBusy } from '../../common/popups/toast'
import { reportRetentionEvent } from '../../net/usageLog'
import type { CaptchaPass } from '../../sdks/captcha'
import { wechat } from '../../sdks/wechat'
import { loginWithOneTapToken, loginWithPhoneCode, loginWithWeChatCode } from '../api'
import { leavePage } from '../leavePage'
import { OneTap } from './OneTap'
import { phoneDigits } from './phoneDigits'
import { SmsCode } from './SmsCode'

/** Dialogs of the page, which this model cannot draw. */
interface Questions {
  solveCaptcha(): Promise<CaptchaPass | undefined>
  askConsent(): Promise<boolean>
}

const ways = {
  phone: { done: '手机号登录成功', busy: undefined },
  onekey: { done: '一键登录成功', busy: '一键登录中...' },
  wechat: { done: '微信登录成功', busy: undefined },
}

/** Kept while the user leaves the page, perhaps to look for the message with the code. */
let typedPhone = ''

export class LoginModel {
  phone = typedPhone
  code = ''
  agreed = false
  readonly sms: SmsCode
  readonly oneTap: OneTap
  private readonly signing = new OneAtATime()

  constructor(
    private readonly life: PageLife,
    private readonly questions: Questions,
  ) {
    // The number is passed as a function, so that the code is requested for what stands in the
    // field at that moment and not for the number at the start.
    this.sms = new SmsCode(life, questions.solveCaptcha, () => this.phone)
    this.oneTap = new OneTap(life)
    makeModel<this, 'questions'>(this, { questions: false })
    reportRetentionEvent('login_page_view', '登录页曝光')
  }

  get complete(): boolean {
    return this.phone.length === 11 && this.code.length === 4
  }

  setPhone(typed: string) {
    this.phone = phoneDigits(typed)
    typedPhone = this.phone
  }

  /** Takes four digits; with the fourth the login begins. */
  setCode(typed: string) {
    // Typing "12345" after "1234" is cut back to "1234"; the comparison keeps that from starting a
    // second login with the same code.
    const before = this.code
    this.code = typed.replace(/\D/g, '').slice(0, 4)
    if (this.complete && this.code !== before) void this.loginWithCode()
  }

  setAgreed(agreed: boolean) {
    this.agreed = agreed
  }

  async loginWithCode() {
    // Copied before the question of consent, so the login uses the values that were checked even
    // if the fields change meanwhile.
    const [phone, code] = [this.phone.trim(), this.code.trim()]
    if (phone.length !== 11) return showToast('请输入正确的手机号')
    if (code.length < 4) return showToast('请输入正确的验证码')
    if (!(await this.consent())) return
    await this.signIn('phone', signal => loginWithPhoneCode(phone, code, signal))
  }

  async loginWithOneTap() {
    if (!(await this.consent())) return
    try {
      // A no from the user ends the attempt silently, while an offer that cannot be made throws
      // and is shown as a toast.
      if (!(await this.oneTap.ask())) return
    } catch (error) {
      return showToast(errorText(error, '登录失败，请重试'))
    }
    const signedIn = await this.signIn('onekey', async signal => {
      const { token, openid } = await this.oneTap.authorise()
      await loginWithOneTapToken(token, openid, signal)
    })
    // Only a real failure brings back the phone form. A second tap or a login broken off gives
    // undefined, and the one-tap entry stays.
    if (signedIn === false) this.oneTap.withdraw()
  }

  async loginWithWeChat() {
    if (!(await this.consent())) return
    if (!(await wechat.installed())) return showToast('未安装微信')
    await this.signIn('wechat', async signal => {
      const { code } = await wechat.authorise()
      // Thrown inside `signIn`, so that a missing code is reported like any other failed login.
      if (!code) throw new Error('微信登录失败')
      await loginWithWeChatCode(code, signal)
    })
  }

  skip() {
    reportRetentionEvent('login_skip', '跳过登录')
    leavePage(this.life)
  }

  /** No way to sign in starts before the user has agreed; after "同意" the chosen one goes on by itself. */
  private async consent(): Promise<boolean> {
    if (this.agreed) return true
    this.setAgreed(await this.questions.askConsent())
    return this.agreed
  }

  /** Gives whether it succeeded; nothing after a second tap, or when the user broke it off. */
  private signIn(
    way: keyof typeof ways,
    login: (signal: AbortSignal) => Promise<void>,
  ): Promise<boolean | undefined> {
    return this.signing.run(async () => {
      const attempt = async (signal: AbortSignal) => {
        await login(signal)
        // Lets a finished login be told from one broken off, for which `whileBusy` gives nothing.
        return true
      }
      try {
        if (!(await whileBusy(ways[way].busy, attempt))) return undefined
      } catch (error) {
        showToast(errorText(error, '登录失败'))
        return false
      }
      typedPhone = ''
      showToast('登录成功')
      reportRetentionEvent(`login_success_${way}`, ways[way].done)
      // The user may have left while the login was running; leaving again would then act on a page
      // that is no longer this one. The result `true` tells the opener of a login.
      if (this.life.open) leavePage(this.life, true)
      return true
    })
  }
}
