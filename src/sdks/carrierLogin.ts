import { minuteMs } from '../base/chinaTime'
import type { LooseRecord } from '../base/readers'
import { deployment } from '../platform/deployment'
import { askStandIn, simulatedPhone } from './standIn'

/** The carrier vouches for the number of the phone's own SIM card. The answers are the carrier kit's, unread. */
export interface CarrierLogin {
  /** Once after the agreement. */
  init(): Promise<void>
  /** Finds out whether this network can do it, and the partly hidden number. */
  preLogin(): Promise<LooseRecord>
  /** Whether the last pre-login still counts. */
  preLoginValid(): Promise<boolean>
  /** Carrier, slogan and terms of the last pre-login. */
  preLoginResult(): Promise<LooseRecord | undefined>
  /** The token for the server. */
  login(): Promise<LooseRecord>
}

const preLoginLifetime = 10 * minuteMs
let preLoginUntil = 0

/** No carrier answers a browser, so a simulated one stands in. */
export const carrierLogin: CarrierLogin = {
  init: async () => {},
  async preLogin() {
    const { number } = simulatedPhone.get()
    if (!number) return { code: 30001, msg: '没有SIM卡' }
    preLoginUntil = Date.now() + preLoginLifetime
    return { code: 30000, msg: { number: number.replace(/^(\d{3})\d{4}/, '$1****') } }
  },
  preLoginValid: async () => Date.now() < preLoginUntil,
  preLoginResult: async () => ({
    operator: 'CM',
    slogan: '中国移动提供认证服务',
    privacyName: '中国移动认证服务条款',
    privacyUrl: `${deployment.webHost}/carrier-terms.html`,
  }),
  login: async () => ({
    code: 30000,
    ...(await askStandIn('carrier', { phone: simulatedPhone.get().number })),
  }),
}
