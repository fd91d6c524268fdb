import { type Reader, watchUnreadable } from '../base/readers'
import { logWarning } from '../platform/log'
import { serverCode } from '../shared/serverCode'
import { ApiAbortedException, ApiException, type ApiResult, failure, toApiException } from './errors'
import { requestErrorMessage } from './userTexts'

/** The data of a successful answer. Anything else becomes a failure whose text can be shown. */
export async function fetchData<T>(
  call: Promise<ApiResult>,
  reader: Reader<T>,
  fallback: string,
): Promise<T> {
  const { data: sent, path = '' } = await succeeded(call, fallback)
  const data = watchUnreadable(
    () => reader(sent),
    field => note(path, field),
  )
  if (data === undefined) throw new ApiException(fallback, failure.unreadable)
  return data
}

const noted = new Set<string>()

/** Logs each unreadable field once for its address, as a list may hold it a thousand times. */
function note(path: string, field: string) {
  const oddity = `${path}: ${field}`
  if (noted.has(oddity)) return
  noted.add(oddity)
  logWarning(`无法读取的字段: ${oddity}`)
}

/** For a call that only does something. Gives the server's own text, such as "已收藏". */
export async function fetchDone(call: Promise<ApiResult>, fallback: string): Promise<string | undefined> {
  return (await succeeded(call, fallback)).msg
}

async function succeeded(call: Promise<ApiResult>, fallback: string): Promise<ApiResult> {
  const result = await call.catch(error => {
    if (error instanceof ApiAbortedException) throw error
    throw new ApiException(requestErrorMessage(error, fallback), toApiException(error).code)
  })
  if (result.code !== serverCode.success) {
    throw new ApiException(requestErrorMessage(result.msg, fallback), result.code, result.msg)
  }
  return result
}

/** A failed call as an answer like any other; an aborted one passes through, so that nothing after it runs. */
export async function answer(call: Promise<ApiResult>): Promise<ApiResult> {
  try {
    return await call
  } catch (error) {
    if (error instanceof ApiAbortedException) throw error
    return { code: serverCode.failed, msg: requestErrorMessage(error), data: null }
  }
}
