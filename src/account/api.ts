import type { EditTimes } from '../base/editTimes'
import { anyRecord, type LooseRecord, listOf, orElse, record, text, wholeNumber } from '../base/readers'
import { fetchData, fetchDone } from '../net/answer'
import { apiGet, apiRequest } from '../net/api'
import type { ApiResult } from '../net/errors'
import { deployment, forOwnServer } from '../platform/deployment'
import { logInfo } from '../platform/log'
import type { CaptchaPass } from '../sdks/captcha'
import type { Fields } from '../shared/signature'
import { session } from '../store/session'

export async function sendSmsCode(phone: string, pass: CaptchaPass, signal: AbortSignal) {
  const proof = {
    captchaId: pass.captcha_id,
    captchaOutput: pass.captcha_output,
    genTime: pass.gen_time,
    passToken: pass.pass_token,
    lotNumber: pass.lot_number,
  }
  await fetchDone(apiRequest('/v1/users/sendCodeGeeTest', { phone, ...proof }, { signal }), '发送验证码失败')
}

export const loginWithPhoneCode = (phone: string, code: string, signal: AbortSignal) =>
  signIn(apiRequest('/v1/users/login', { phone, code }, { signal }), '登录失败')

export const loginWithOneTapToken = (accessToken: string, openid: string | undefined, signal: AbortSignal) =>
  signIn(apiRequest('/v1/users/oneLoginUni', { accessToken, cid: '', openid }, { signal }), '一键登录失败')

export const loginWithWeChatCode = (code: string, signal: AbortSignal) =>
  signIn(
    apiRequest(`/wx-users-mini/${deployment.wechatAppId}/open/login`, { code, cid: '' }, { signal }),
    '微信登录失败',
  )

/** Every way to sign in answers the same, and ends in the same state. */
async function signIn(call: Promise<ApiResult>, fallback: string) {
  await session.saveLoginResult(await fetchData(call, anyRecord, fallback))
}

/** Nobody else can use it any more, unless the phone has no network now. */
export const endLogin = (token: string) =>
  deployment.ownServer &&
  apiRequest('/v1/users/logout', { token }).catch(() => logInfo('退出登录未能告知服务器'))

/** The user's own profile; a refusal leaves the login as it is. */
export const fetchUserCenter = (signal?: AbortSignal, query: Fields = {}): Promise<LooseRecord> =>
  fetchData(
    apiGet('/v2/users/center', query, { signal, skipAuthCheck: true }),
    anyRecord,
    '获取个人信息失败，请稍后重试',
  )

interface ProfileChange {
  nickName: string
  province?: string
  city?: string
  avatarUrl?: string
}

/** @param edits when the user changed those fields that are new, so that nothing older wins on the server */
export const modifyUserInfo = (change: ProfileChange, edits: EditTimes) =>
  fetchDone(
    apiRequest('/v1/users/modifyInfo', { ...change, ...forOwnServer({ edits: JSON.stringify(edits) }) }),
    '保存个人信息失败，请稍后重试',
  )

const counts = {
  markers: orElse(wholeNumber, 0),
  measures: orElse(wholeNumber, 0),
  tracks: orElse(wholeNumber, 0),
}
const readBelongings = record({ ...counts, catches: orElse(wholeNumber, 0) })

/** How much the server keeps of the user. Only our own tells. */
export const fetchBelongings = (signal: AbortSignal) =>
  fetchData(apiGet('/v1/users/belongings', {}, { signal }), readBelongings, '查询账号数据失败')

export const destroyAccount = () => fetchDone(apiGet('/v1/users/destroyAccount'), '注销账号失败，请稍后重试')

/** Those of these accounts that the server doesn't know; only our own tells. */
export const fetchGoneAccounts = async (ids: string[]): Promise<string[]> =>
  deployment.ownServer
    ? fetchData(apiRequest('/v1/users/areGone', { ids: ids.join(',') }), listOf(text), '查询账号失败')
    : []
