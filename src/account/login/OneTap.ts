import { runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { anyRecord, jsonText, type LooseRecord, text, wholeNumber } from '../../base/readers'
import type { PageLife } from '../../common/PageLife'
import { logError } from '../../platform/log'
import { type CarrierLogin, carrierLogin } from '../../sdks/carrierLogin'

/** What the page shows before it asks the carrier for the token. */
export interface OneTapOffer {
  operator: string
  maskedNumber: string
  slogan: string
  terms?: { title: string; address: string }
}

/** The login by the phone's own number, which the carrier confirms. */
export class OneTap {
  /** Shown in place of the phone form. */
  offered = false
  /** The question on the page: whether to sign in with this number. */
  question?: { offer: OneTapOffer; answer: (login: boolean) => void }
  private maskedNumber?: string

  constructor(
    private readonly life: PageLife,
    private readonly carrier: CarrierLogin = carrierLogin,
  ) {
    makeModel<this, 'carrier'>(this, { carrier: false })
    life.onBack(() => this.dismiss())
    void this.prepare()
  }

  async prepare() {
    try {
      const answer = readPreLogin(await this.carrier.preLogin())
      if (!this.life.open || !answer.valid) return
      runInAction(() => {
        this.offered = true
        this.maskedNumber = answer.maskedNumber
      })
    } catch (error) {
      logError('预登录失败', error)
    }
  }

  withdraw() {
    this.offered = false
  }

  /** Whether the user wants to sign in with this number. Throws a sentence when it cannot be offered. */
  async ask(): Promise<boolean> {
    const offer = await this.offer()
    return new Promise(resolve => {
      runInAction(() => {
        this.question = { offer, answer: login => this.answer(login, resolve) }
      })
    })
  }

  /** The back key closes the question before the page. */
  private dismiss(): boolean {
    const asked = this.question !== undefined
    this.question?.answer(false)
    return asked
  }

  private answer(login: boolean, resolve: (login: boolean) => void) {
    this.question = undefined
    resolve(login)
  }

  private async offer(): Promise<OneTapOffer> {
    if (!(await this.carrier.preLoginValid())) {
      void this.prepare()
      throw new Error('预登录已过期，请重新获取')
    }
    const result = await this.carrier.preLoginResult()
    if (!result) throw new Error('预登录失败，请重试')
    return readOffer(result, this.maskedNumber)
  }

  authorise = async () => readCarrierToken(await this.carrier.login())
}

const codeOf = (answer: LooseRecord) => wholeNumber(answer.code) ?? 0

/** Some versions of the carrier's kit send the inner record as JSON text. */
const innerRecord = (value: unknown) => anyRecord(value) ?? jsonText(anyRecord)(value)

export function readPreLogin(answer: LooseRecord) {
  const valid = [30000, 1022, 200].includes(codeOf(answer))
  return { valid, maskedNumber: text(innerRecord(answer.msg)?.number) }
}

export function readCarrierToken(answer: LooseRecord): { token: string; openid?: string } {
  const accepted = [30000, 1011].includes(codeOf(answer))
  const within = anyRecord(innerRecord(answer.msg)?.data)
  const token = accepted && (text(answer.token) ?? text(answer.accessToken) ?? text(within?.token))
  if (!token) throw new Error((typeof answer.msg === 'string' && answer.msg) || '一键登录失败')
  return { token, openid: text(answer.gyuid) }
}

export function readOffer(result: LooseRecord, maskedNumber = '本机号码'): OneTapOffer {
  const title = text(result.privacyName) ?? text(result.term)
  const address = text(result.privacyUrl) ?? text(result.link)
  return {
    operator: operatorName(text(result.operator) ?? 'CT'),
    maskedNumber,
    slogan: text(result.slogan) ?? '运营商提供认证服务',
    terms: title && address ? { title, address } : undefined,
  }
}

const operatorName = (code: string) => ({ CM: '中国移动', CU: '中国联通', CT: '中国电信' })[code] ?? '运营商'
