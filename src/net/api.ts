import { logWarning } from '../platform/log'
import { serverCode } from '../shared/serverCode'
import { apiVersionOfPath, type Fields } from '../shared/signature'
import { isPrivacyAgreed } from '../store/agreement'
import { hasLostLogin } from '../store/recordOwner'
import { session } from '../store/session'
import {
  ApiAbortedException,
  ApiException,
  type ApiResult,
  checkApiResponse,
  failure,
  isUnreached,
  LoginExpiredException,
  loginExpiredText,
  type Reply,
  refusesSignature,
  toApiException,
} from './errors'
import { renewLogin } from './expiredLogin'
import { fetchReply } from './fetchReply'
import { learnReach } from './networkReturn'
import { addressOf, type Call, requestOf } from './request'
import { sendFiles } from './sendFiles'
import { knowsServerTime } from './serverClock'
import { type SignKey, SignKeys } from './signKey'

type CallOptions = Pick<Call, 'signal' | 'needSign' | 'skipAuthCheck' | 'patience'>

export function apiGet(path: string, query?: Fields, options?: CallOptions): Promise<ApiResult> {
  return send({ ...options, method: 'GET', path, query })
}

/** POSTs a form, or with `json` any value as JSON. */
export function apiRequest(
  path: string,
  form?: Fields,
  options?: CallOptions & { json?: false },
): Promise<ApiResult>
export function apiRequest(
  path: string,
  data: unknown,
  options: CallOptions & { json: true },
): Promise<ApiResult>
export function apiRequest(path: string, data?: unknown, options?: CallOptions & { json?: boolean }) {
  const { json, ...rest } = options ?? {}
  const body = json ? { json: JSON.stringify(data) } : { form: data as Fields | undefined }
  return send({ ...rest, ...body, method: 'POST', path })
}

/** POSTs a form with files, which may take as long as the line needs. */
export const apiUpload = (path: string, files: FormData, options?: CallOptions): Promise<ApiResult> =>
  send({ ...options, method: 'POST', path, files })

async function send(call: Call): Promise<ApiResult> {
  if (!isPrivacyAgreed()) throw new ApiException('请求取消', failure.cancelled)
  try {
    const result = await askWithLogin(call)
    if (result.code === serverCode.success) learnReach(true)
    return { ...result, path: call.path }
  } catch (error) {
    if (call.signal?.aborted) throw new ApiAbortedException()
    const exception = toApiException(error)
    if (isUnreached(exception)) learnReach(false, exception.code > 0)
    logWarning(`HTTP请求失败: ${call.method} ${call.path} (${exception.code})`)
    throw exception
  }
}

/** A call that was refused for its login goes out once more when the user has signed in again. */
async function askWithLogin(call: Call): Promise<ApiResult> {
  const { token, userId } = session
  const asked = () => (isKeySigned(call) ? askSigned(call) : ask(call))
  try {
    const answer = await asked()
    // What seems to be gone may be his own, which a guest doesn't see.
    const isHidden = token === '' && answer.code === serverCode.gone && hasLostLogin()
    return isHidden ? { code: serverCode.loginExpired, msg: loginExpiredText } : answer
  } catch (error) {
    if (!(error instanceof LoginExpiredException)) throw error
    await renewLogin(token, error.code === serverCode.signedOut)
    if (call.signal?.aborted || token === '') throw error
    if (session.signedIn) {
      // Nothing is done in the name of another account.
      if (session.userId !== userId) throw error
      return await asked()
    }
    // A guest may ask, too, but what he is refused may be the user's own.
    if (call.method !== 'GET') throw error
    const answer = await asked().catch(() => undefined)
    if (answer?.code !== serverCode.success) throw error
    return answer
  }
}

const isKeySigned = (call: Call) => call.needSign !== false && addressOf(call).pathname.startsWith('/api/')

const ask = async (call: Call) => checkApiResponse(await exchange(call))

/** A signature is refused before anything is done, so the call may go out once more with a new key. */
async function askSigned(call: Call): Promise<ApiResult> {
  const version = apiVersionOfPath(addressOf(call).pathname)
  const signKey = await signKeys.get(version)
  const reply = await exchange(call, signKey)
  if (!refusesSignature(reply)) return checkApiResponse(reply)
  await signKeys.drop(signKey)
  const second = await exchange(call, await signKeys.get(version))
  return refusesSignature(second)
    ? { code: serverCode.signatureRefused, msg: refusedText() }
    : checkApiResponse(second)
}

const refusedText = () =>
  knowsServerTime() ? '请求失败，请稍后重试' : '手机时间可能不准，请在系统设置中校准后重试'

async function exchange(call: Call, signKey?: SignKey): Promise<Reply> {
  const token = session.signedIn && !call.asGuest ? session.token : ''
  const { href } = addressOf(call)
  const request = await requestOf(call, token, signKey)
  const reply = call.files
    ? await sendFiles(href, { body: call.files, headers: request.headers }, { signal: call.signal })
    : await fetchReply(href, request, call.patience)
  return { ...reply, skipAuthCheck: call.skipAuthCheck ?? false }
}

const signKeys = new SignKeys((version, clientId) =>
  ask({ method: 'GET', path: `/${version}/security/signKey`, needSign: false, asGuest: true, clientId }),
)
