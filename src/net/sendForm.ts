import { ApiAbortedException, ApiTimeoutException, networkFailure } from './errors'
import { decoded, longestSilence } from './fetchReply'

export interface SendOptions {
  signal?: AbortSignal
  /** Told again and again which part has left the phone, from 0 to 1. */
  onProgress?: (sent: number) => void
}

/** Posts a form with files. It may take as long as the line needs: only silence ends it. */
export function sendForm(url: string, form: FormData, { signal, onProgress }: SendOptions = {}) {
  // What `fetch` sends tells nothing of its progress.
  const request = new XMLHttpRequest()
  let timer: ReturnType<typeof setTimeout> | undefined
  const listen = () => {
    clearTimeout(timer)
    timer = setTimeout(() => request.abort(), longestSilence)
  }
  const cancel = () => request.abort()
  return new Promise<{ status: number; body: string }>((resolve, reject) => {
    request.upload.onprogress = ({ loaded, total }) => {
      listen()
      if (total > 0) onProgress?.(loaded / total)
    }
    request.onprogress = listen
    request.onload = () => resolve({ status: request.status, body: request.responseText })
    request.onerror = () => reject(networkFailure())
    request.onabort = () =>
      reject(signal?.aborted ? new ApiAbortedException() : new ApiTimeoutException('连接超时'))
    if (signal?.aborted) return reject(new ApiAbortedException())
    signal?.addEventListener('abort', cancel)
    request.open('POST', url)
    listen()
    request.send(form)
  })
    .then(({ status, body }) => ({ status, body: decoded(body) }))
    .finally(() => {
      clearTimeout(timer)
      signal?.removeEventListener('abort', cancel)
    })
}
