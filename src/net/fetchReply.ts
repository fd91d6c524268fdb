import { whileItHasApp } from '../platform/oneWindow'
import { ApiException, ApiTimeoutException, failure, networkFailure } from './errors'
import { learnServerTime } from './serverClock'
import { unlessAborted } from './unlessAborted'

/** How long a server may stay silent. */
export const longestSilence = 30_000

/** Bytes each millisecond in which a weak line takes what the phone sends. */
export const slowestLine = 5

/** One exchange with a server, which may be silent for so many milliseconds before it answers. */
export async function fetchReply(url: string, request: RequestInit, patience = longestSilence) {
  await whileItHasApp()
  const limit = new AbortController()
  const signal = request.signal ? AbortSignal.any([request.signal, limit.signal]) : limit.signal
  signal.throwIfAborted()
  const asked = performance.now()
  // On a phone the request itself goes on.
  const answer = unlessAborted(signal, fetch(url, { cache: 'no-store', ...request, signal }))
  const sending = typeof request.body === 'string' ? request.body.length / slowestLine : 0
  const response = await within(limit, '连接超时', answer, patience + sending)
  learnServerTime(response.headers.get('date'), performance.now() - asked)
  return { status: response.status, body: decoded(await readText(response, limit)) }
}

async function readText({ body }: Response, limit: AbortController): Promise<string> {
  const decoder = new TextDecoder()
  let text = ''
  for (const reader = body?.getReader(); reader; ) {
    const { done, value } = await within(limit, '响应超时', reader.read(), longestSilence)
    if (done) break
    text += decoder.decode(value, { stream: true })
  }
  return text + decoder.decode()
}

async function within<T>(
  limit: AbortController,
  lateText: string,
  work: Promise<T>,
  timeLeft: number,
): Promise<T> {
  const timer = setTimeout(() => limit.abort(), timeLeft)
  try {
    const done = await work
    limit.signal.throwIfAborted()
    return done
  } catch (error) {
    if (limit.signal.aborted) throw new ApiTimeoutException(lateText)
    if (error instanceof DOMException) throw error
    // Browsers tell no more of a lost connection, an unknown host or a bad certificate, and phones nothing for users.
    throw networkFailure()
  } finally {
    clearTimeout(timer)
  }
}

/** What a server sends as JSON; anything else stays a text. */
export function decoded(text: string): unknown {
  try {
    return JSON.parse(/[[:,\s]-?\d{16}/.test(text) ? withLongIds(text) : text)
  } catch {
    if (/^\s*[{[]/.test(text)) throw new ApiException('数据不完整，请重试', failure.noConnection)
    return text
  }
}

/** Scripts round whole numbers of 16 digits and more. They are ids, and become texts. */
function withLongIds(json: string): string {
  let isText = false
  const pieces = json.split('"').map(piece => {
    const wasText = isText
    // A quote after a backslash that is not itself escaped belongs to the text.
    isText = !wasText || /(^|[^\\])(\\\\)*\\$/.test(piece)
    return wasText ? piece : piece.replace(/(^|[[:,\s])(-?\d{16,})(?=[\]},\s]|$)/g, '$1"$2"')
  })
  return pieces.join('"')
}
