import { anyRecord, text, wholeNumber } from '../common/values'
import { logWarning } from '../platform/log'
import { session } from '../store/session'
import { requestErrorMessage, statusErrorMessage } from './userTexts'

/** Any failure of a call; `message` can be shown as it is. */
export class ApiException extends Error {
  constructor(
    message: string,
    readonly code: number,
  ) {
    super(message)
  }
}

export class ApiTimeoutException extends ApiException {
  constructor(message: string) {
    super(message, -2)
  }
}

class ApiHttpStatusException extends ApiException {}

/** Whoever asked has gone, so nothing may run on this failure. */
export class ApiAbortedException extends ApiException {
  constructor() {
    super('请求取消', -5)
  }
}

/** The server's envelope. 100 means success; other codes come with a text for the user. */
export interface ApiResult {
  code: number
  msg?: string
  data?: unknown
}

export interface Reply {
  status: number
  body: unknown
  /** The login with which the call was made; empty for a guest. */
  token: string
  /** The failure of this call never ends the login. */
  skipAuthCheck: boolean
}

/** Gives the envelope, or throws what the reply means. */
export async function checkApiResponse({ status, body, token, skipAuthCheck }: Reply): Promise<ApiResult> {
  const envelope = readEnvelope(body)
  const expired = status === 401 || status === 403 || (status < 300 && envelope.code === 403)
  if (expired && !skipAuthCheck) {
    await handleSessionExpired(token)
    const code = status < 300 ? 403 : status
    throw new ApiException(statusErrorMessage('登录状态已失效，请重新登录', envelope.msg, code), code)
  }
  if (status >= 200 && status < 300) return envelope
  throw new ApiHttpStatusException(statusErrorMessage('请求失败，请稍后重试', envelope.msg, status), status)
}

/** Whatever the HTTP status says: the signing key is no longer the server's. */
export const refusesSignature = ({ body }: Reply) => readEnvelope(body).code === 303

function readEnvelope(body: unknown): ApiResult {
  const fields = anyRecord(body)
  const msg = text(fields?.msg) ?? text(fields?.message) ?? plainText(body)
  return { ...fields, code: wholeNumber(fields?.code) ?? -1, msg }
}

/** A proxy or a hotel's login page answers with a whole document instead. */
const plainText = (body: unknown) => (/^\s*</.test(String(body)) ? undefined : text(body))

export function toApiException(error: unknown): ApiException {
  if (error instanceof ApiException) return error
  return new ApiException(requestErrorMessage(error, '操作失败，请稍后重试'), -999)
}

let sessionExpiredHook = () => logWarning('登录已失效，但没有登录页可去')

/** The app says here how to reach the login page. */
export function onSessionExpired(lead: () => void) {
  sessionExpiredHook = lead
}

/** Ends the login once, however many calls were refused, and leaves one alone that was made since. */
async function handleSessionExpired(refusedToken: string) {
  if (refusedToken === '' || refusedToken !== session.token) return
  await session.logout()
  sessionExpiredHook()
}
