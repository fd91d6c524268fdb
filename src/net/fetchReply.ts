import { ApiException, ApiTimeoutException } from './errors'
import { statusErrorMessage } from './userTexts'

const waitingTime = 30_000

/** One exchange with a server: at most half a minute until it answers, and as long again for the answer. */
export async function fetchReply(url: string, request: RequestInit) {
  const limit = new AbortController()
  const signal = request.signal ? AbortSignal.any([request.signal, limit.signal]) : limit.signal
  const response = await within(limit, '连接超时', fetch(url, { cache: 'no-store', ...request, signal }))
  const text = await within(limit, '响应超时', response.text())
  return { status: response.status, body: decoded(text) }
}

async function within<T>(limit: AbortController, lateText: string, work: Promise<T>): Promise<T> {
  const timer = setTimeout(() => limit.abort(), waitingTime)
  try {
    return await work
  } catch (error) {
    if (limit.signal.aborted) throw new ApiTimeoutException(lateText)
    // A browser tells no more than this of a lost connection, an unknown host or a bad certificate.
    if (error instanceof TypeError) throw new ApiException(statusErrorMessage('网络异常，请稍后重试'), -6)
    throw error
  } finally {
    clearTimeout(timer)
  }
}

function decoded(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}
