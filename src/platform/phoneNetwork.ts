import { Capacitor } from '@capacitor/core'
import { deployment } from './deployment'

/**
 * The packaged app's `fetch` and `XMLHttpRequest` hand over to the phone, which reaches every server: a web view
 * reaches only those that allow foreign pages. A POST or PUT is then answered in one piece, heeds no signal, and
 * tells nothing of its progress.
 */
export const asksByPhone = Capacitor.isNativePlatform()

declare global {
  var CapacitorWebFetch: typeof fetch | undefined
}

/** Keeps what it gets in the browser's cache, and hands on an answer as it comes. */
export const fetchByBrowser: typeof fetch = (...request) =>
  (globalThis.CapacitorWebFetch ?? globalThis.fetch)(...request)

/** Where a web view finds a picture. Beside a server with https it refuses what comes without: the phone fetches it. */
export const pictureSource = (address: string) =>
  asksByPhone && address.startsWith('http:') && deployment.apiBaseUrl.startsWith('https:')
    ? `${location.origin}/_capacitor_http_interceptor_?u=${encodeURIComponent(address)}`
    : address

/** The phone empties whatever is no `File`, and spoils Chinese names. */
export function forPhone(body: FormData | Blob): FormData | File {
  if (!(body instanceof FormData)) return new File([body], 'file', { type: body.type })
  const form = new FormData()
  for (const [name, value] of body) {
    if (value instanceof File) form.append(name, value, encodeURIComponent(value.name))
    else form.append(name, value)
  }
  return form
}
