import { isPhoneFull } from '../platform/isPhoneFull'

// Two rules on purpose: `requestErrorMessage` chooses a page's failure text, `friendlyErrorText` cleans every toast.

const jsonFragment = /\{[^{}]*:[^{}]*\}/
const loginLost = '登录状态已失效，请重新登录'
export const loadFailedText = '请求失败，请稍后重试'
const serverTrouble = '服务器开小差了，请稍后重试'

/** A text without Chinese, or about the app's own keys, tells a user nothing. */
const saysNothing = (text: string) => !/\p{Script=Han}/u.test(text) || /签名密钥|签名验证|密文/.test(text)

const containsAny = (text: string, words: readonly string[]) => words.some(word => text.includes(word))

/** A raw exception, an address or a protocol word: nothing that a user should read. */
function isTechnicalErrorText(text: string): boolean {
  if (saysNothing(text)) return true
  const lower = text.toLowerCase()
  const words = ['exception', 'stacktrace', 'status code of', 'failed host lookup', 'xmlhttprequest']
  const more = ['connection refused', 'forbidden', 'unauthorized', 'uri=', 'type=']
  return containsAny(lower, [...words, ...more]) || /https?:\/\/|socket|dns|tcp|ssl/.test(lower)
}

/** A readable message of the server wins; an empty or technical one gives way to what the status means. */
export function statusErrorMessage(fallback: string, detail?: string, status?: number): string {
  const text = detail?.trim() ?? ''
  if (text && !isTechnicalErrorText(text)) return text
  if (status === 401 || status === 403) return loginLost
  if (status === 404) return '请求资源不存在'
  if (status === 408) return '请求超时，请稍后重试'
  if (status === 429) return '请求过于频繁，请稍后再试'
  return status !== undefined && status >= 500 ? serverTrouble : fallback
}

/** Only a plain `Error` may hold a text for the user; others, such as a `TypeError`, tell of mistakes in the code. */
function sentenceOf(error: unknown): string {
  if (error instanceof Error) return error.name === 'Error' ? error.message : ''
  return typeof error === 'string' ? error : ''
}

export function requestErrorMessage(error: unknown, fallback = ''): string {
  if (isPhoneFull(error)) return '手机空间不足，请清理后重试'
  const text = sentenceOf(error).trim()
  const words = ['exception', 'status code', 'forbidden', 'unauthorized', 'uri=', 'type=']
  const unreadable = saysNothing(text) || jsonFragment.test(text) || containsAny(text.toLowerCase(), words)
  return unreadable ? fallback.trim() || loadFailedText : text
}

export function friendlyErrorText(shown: string): string {
  const text = shown.trim()
  if (text === '') return '操作失败，请稍后重试'
  if (jsonFragment.test(text)) return withoutJson(text)
  const lower = text.toLowerCase()
  const words = ['apiexception', 'dioexception', 'socketexception', 'exception:', 'status code of']
  const more = ['failed host lookup', 'xmlhttprequest', 'uri=', 'type=', 'internal error']
  const technical =
    containsAny(lower, [...words, ...more]) || /https?:\/\/|socket|dns|tcp|ssl|stack/.test(lower)
  return technical ? meaningOf(lower) : text
}

function meaningOf(technicalText: string): string {
  if (containsAny(technicalText, ['401', '403', 'forbidden', 'unauthorized'])) return loginLost
  if (containsAny(technicalText, ['timeout', 'timed out'])) return '网络超时，请稍后重试'
  return containsAny(technicalText, ['500', '502', '503', 'internal error']) ? serverTrouble : loadFailedText
}

function withoutJson(text: string): string {
  const phrase = text.split(/[:：]\s*\{/)[0]?.trim() ?? ''
  if (!isShortFailurePhrase(phrase)) return loadFailedText
  return phrase.includes('请') ? phrase : `${phrase}，请稍后重试`
}

const isShortFailurePhrase = (text: string) =>
  text.length <= 20 && !/[a-z]/i.test(text) && /失败|错误|异常|失效/.test(text)
