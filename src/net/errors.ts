import { anyRecord, text, wholeNumber } from '../base/readers'
import { serverCode } from '../shared/serverCode'
import { requestErrorMessage, statusErrorMessage } from './userTexts'

/** Any failure of a call; `message` can be shown as it is. */
export class ApiException extends Error {
  constructor(
    message: string,
    readonly code: number,
    /** The server's own words, which may be nothing for a user. */
    readonly detail = message,
  ) {
    super(message)
  }
}

/** What the image host finds wrong, in its own terms; `detail` may say it in words. */
export class ImageHostException extends ApiException {}

export class ApiTimeoutException extends ApiException {
  constructor(message: string) {
    super(message, failure.timeout)
  }
}

class ApiHttpStatusException extends ApiException {}

/** What the app itself finds wrong with a call; positive codes come from the server. */
export const failure = {
  /** The answer lacks what was asked for. */
  incomplete: -1,
  timeout: -2,
  cancelled: -5,
  noConnection: -6,
  unreadable: -999,
} as const

/** The connection was lost, or never came about. */
export const networkFailure = () => new ApiException('网络异常，请稍后重试', failure.noConnection)

export const isOffline = (error: unknown) =>
  error instanceof ApiException && error.code === failure.noConnection

/** The server's own network, or the one that the phone is in, did not let the call through. */
export const isUnreached = ({ code }: ApiException) =>
  [failure.timeout, failure.noConnection, 502, 503, 504].includes(code)

/** Whether the same call may succeed later: nothing was wrong with it. */
export const mayPass = (error: unknown) =>
  error instanceof ApiException &&
  (isUnreached(error) ||
    [serverCode.signatureRefused, serverCode.tooSlow, serverCode.tooOften].some(code => code === error.code))

/** What the server warns of in place of naming a fish. */
export const warningIn = (error: unknown) =>
  error instanceof ApiException && error.code === serverCode.dangerousFish ? error.message : undefined

/** What was asked for is no longer there, or this user may no longer see it. */
export const isGone = (error: unknown) => error instanceof ApiException && error.code === serverCode.gone

export const loginExpiredText = '登录状态已失效，请重新登录'

/** The server no longer accepts the login with which the call was made. */
export class LoginExpiredException extends ApiException {}

/** Nobody waits for the answer any more, so this failure is neither shown nor handled. */
export class ApiAbortedException extends ApiException {
  constructor() {
    super('请求取消', failure.cancelled)
  }
}

/** The server's envelope. 100 means success; other codes come with a text for the user. */
export interface ApiResult {
  code: number
  msg?: string
  data?: unknown
  /** The path that was called, for the log. */
  path?: string
}

export interface Reply {
  status: number
  body: unknown
  /** The failure of this call never ends the login. */
  skipAuthCheck: boolean
}

const isDocument = (body: unknown) => /^\s*</.test(String(body))

/**
 * The network of a harbour or a hotel answers in the server's place until somebody has signed in to it. That ends
 * no login here, and what waits to be sent goes on waiting.
 */
export function expectServer({ status, body }: Pick<Reply, 'status' | 'body'>) {
  if (isDocument(body) && (status < 400 || [401, 403, 511].includes(status)))
    throw new ApiException('当前网络可能需要先登录，请检查后重试', failure.noConnection)
}

/** Gives the envelope, or throws what the reply means. */
export function checkApiResponse({ status, body, skipAuthCheck }: Reply): ApiResult {
  expectServer({ status, body })
  const envelope = readEnvelope(body)
  const expired =
    status === 401 ||
    status === 403 ||
    (status < 300 && [serverCode.loginExpired, serverCode.signedOut].some(code => code === envelope.code))
  if (expired && !skipAuthCheck) {
    const code = status < 300 ? envelope.code : status
    const message = statusErrorMessage(loginExpiredText, envelope.msg, code)
    throw new LoginExpiredException(message, code)
  }
  if (status >= 200 && status < 300) return envelope
  throw new ApiHttpStatusException(statusErrorMessage('请求失败，请稍后重试', envelope.msg, status), status)
}

/** Whatever the HTTP status says: the signing key is no longer the server's. */
export const refusesSignature = ({ body }: Reply) => readEnvelope(body).code === serverCode.signatureRefused

function readEnvelope(body: unknown): ApiResult {
  const fields = anyRecord(body)
  const msg = text(fields?.msg) ?? text(fields?.message) ?? plainText(body)
  return { data: null, ...fields, code: wholeNumber(fields?.code) ?? failure.incomplete, msg }
}

/** A proxy or a hotel's login page answers with a whole document instead. */
const plainText = (body: unknown) => (isDocument(body) ? undefined : text(body))

export function toApiException(error: unknown): ApiException {
  if (error instanceof ApiException) return error
  return new ApiException(requestErrorMessage(error, '操作失败，请稍后重试'), failure.unreadable)
}
