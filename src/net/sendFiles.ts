import { asksByPhone, forPhone } from '../platform/phoneNetwork'
import { ApiAbortedException, ApiTimeoutException, networkFailure } from './errors'
import { decoded, longestSilence, slowestLine } from './fetchReply'

export interface SendOptions {
  signal?: AbortSignal
  /** Told again and again which part has left the phone, from 0 to 1. */
  onProgress?: (sent: number) => void
}

export interface FilesReply {
  status: number
  body: unknown
}

interface Parcel {
  /** A form goes by POST, a file of its own by PUT. */
  body: FormData | Blob
  headers?: Record<string, string>
}

const sizeOf = (body: FormData | Blob): number =>
  body instanceof Blob
    ? body.size
    : [...body.values()].reduce((sum, value) => sum + (value instanceof Blob ? value.size : 0), 0)

/** Sends files. It may take as long as the line needs: only silence ends it, and on a phone a line that is too slow. */
export function sendFiles(
  url: string,
  { body, headers = {} }: Parcel,
  options: SendOptions = {},
): Promise<FilesReply> {
  const { signal, onProgress } = options
  // What `fetch` sends tells nothing of its progress.
  const request = new XMLHttpRequest()
  const patience = asksByPhone ? longestSilence + sizeOf(body) / slowestLine : longestSilence
  let timer: ReturnType<typeof setTimeout> | undefined
  const listen = () => {
    clearTimeout(timer)
    timer = setTimeout(() => request.abort(), patience)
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
    request.open(body instanceof FormData ? 'POST' : 'PUT', url)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    listen()
    if (asksByPhone) onProgress?.(0)
    request.send(asksByPhone ? forPhone(body) : body)
  })
    .then(({ status, body }) => ({ status, body: decoded(body) }))
    .finally(() => {
      clearTimeout(timer)
      signal?.removeEventListener('abort', cancel)
    })
}
