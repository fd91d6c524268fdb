import { whileItHasApp } from '../platform/oneWindow'
import { asksByPhone } from '../platform/phoneNetwork'
import { ApiException, ApiTimeoutException, failure, networkFailure } from './errors'
import { learnServerTime } from './serverClock'
import { unlessAborted } from './unlessAborted'

/** How long a server may stay silent. */
export const longestSilence = 30_000

/** Bytes each millisecond in which a weak line takes what the phone sends. */
export const slowestLine = 5

/** An answer is given up when it takes longer than this, brings less than a byte each millisecond, or is larger. */
const longestAnswer = 120_000
const largestAnswer = 8 * 1024 * 1024
/** Bytes each millisecond, for what may be larger still: a track of days takes minutes on a weak line. */
const slowestAnswer = 200
const longestFor = (largest: number) => Math.max(longestAnswer, largest / slowestAnswer)

/** One exchange with a server. `largest` is for answers that may be longer than usual. */
export async function fetchReply(url: string, request: RequestInit, largest = largestAnswer) {
  await whileItHasApp()
  const limit = new AbortController()
  const signal = request.signal ? AbortSignal.any([request.signal, limit.signal]) : limit.signal
  signal.throwIfAborted()
  const asked = performance.now()
  // On a phone the request itself goes on.
  const answer = unlessAborted(signal, fetch(url, { cache: 'no-store', ...request, signal }))
  const comesWhole = asksByPhone && request.method === 'POST'
  const silence = comesWhole && largest > largestAnswer ? longestFor(largest) : longestSilence
  const patience = silence + (typeof request.body === 'string' ? request.body.length / slowestLine : 0)
  const response = await within(limit, '连接超时', answer, patience)
  learnServerTime(response.headers.get('date'), performance.now() - asked)
  return { status: response.status, body: decoded(await readText(response, limit, largest)) }
}

async function readText(response: Response, limit: AbortController, largest: number): Promise<string> {
  const reader = response.body?.getReader()
  const decoder = new TextDecoder()
  const begun = performance.now()
  const latest = (size: number) => begun + Math.min(longestSilence + size, longestFor(largest))
  let text = ''
  for (let size = 0; reader; ) {
    const timeLeft = Math.min(longestSilence, latest(size) - performance.now())
    const { done, value } = await within(limit, '响应超时', reader.read(), timeLeft)
    if (done) break
    size += value.length
    if (size > largest) {
      limit.abort()
      throw new ApiException('数据过多，无法显示', failure.tooLarge)
    }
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
