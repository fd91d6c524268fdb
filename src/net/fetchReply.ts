import { ApiException, ApiTimeoutException, failure, networkFailure } from './errors'
import { learnServerTime } from './serverClock'

/** How long a server may stay silent. */
export const longestSilence = 30_000

/** An answer that takes longer than this, comes more slowly than a byte each millisecond, or is larger, has no end. */
const longestAnswer = 120_000
const largestAnswer = 8 * 1024 * 1024

/** One exchange with a server. `largest` is for answers that may be longer than usual. */
export async function fetchReply(url: string, request: RequestInit, largest = largestAnswer) {
  const limit = new AbortController()
  const signal = request.signal ? AbortSignal.any([request.signal, limit.signal]) : limit.signal
  const asked = performance.now()
  const response = await within(limit, '连接超时', fetch(url, { cache: 'no-store', ...request, signal }))
  learnServerTime(response.headers.get('date'), performance.now() - asked)
  return { status: response.status, body: decoded(await readText(response, limit, largest)) }
}

async function readText(response: Response, limit: AbortController, largest: number): Promise<string> {
  const reader = response.body?.getReader()
  const decoder = new TextDecoder()
  const begun = performance.now()
  const latest = (size: number) => begun + Math.min(longestSilence + size, longestAnswer)
  let text = ''
  for (let size = 0; reader; ) {
    const { done, value } = await within(limit, '响应超时', reader.read(), latest(size) - performance.now())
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
  timeLeft = longestSilence,
): Promise<T> {
  const timer = setTimeout(() => limit.abort(), Math.min(longestSilence, timeLeft))
  try {
    const done = await work
    limit.signal.throwIfAborted()
    return done
  } catch (error) {
    if (limit.signal.aborted) throw new ApiTimeoutException(lateText)
    // A browser tells no more than this of a lost connection, an unknown host or a bad certificate.
    if (error instanceof TypeError) throw networkFailure()
    throw error
  } finally {
    clearTimeout(timer)
  }
}

/** What a server sends as JSON; anything else stays a text. */
export function decoded(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    if (/^\s*[{[]/.test(text)) throw new ApiException('数据不完整，请重试', failure.noConnection)
    return text
  }
}
