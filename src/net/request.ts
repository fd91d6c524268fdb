import { deployment } from '../platform/deployment'
import {
  type Fields,
  makeNonce,
  mergeFields,
  requestSignature,
  valuesOf,
  valuesSignature,
} from '../shared/signature'
import { preferences } from '../store/preferences'
import { commonHeaders } from './commonHeaders'
import { serverNow } from './serverClock'
import type { SignKey } from './signKey'

/** One call as a feature states it. */
export interface Call {
  method: 'GET' | 'POST'
  path: string
  query?: Fields
  form?: Fields
  json?: string
  /** A form with files. Only the address is signed. */
  files?: FormData
  /** Sent as the caller's id when the push service's own is not meant. */
  clientId?: string
  /** Goes out without the login, so that its end refuses nothing. */
  asGuest?: boolean
  /** Aborts the call, and whatever would run after it. */
  signal?: AbortSignal
  /** Only an explicit false leaves a call unsigned. */
  needSign?: boolean
  /** A refusal of this call never ends the login. */
  skipAuthCheck?: boolean
  /** Milliseconds for which the server may be silent, where the usual 30 seconds are too few. */
  patience?: number
}

const formType = 'application/x-www-form-urlencoded'

export function addressOf({ path, query = {} }: Pick<Call, 'path' | 'query'>): URL {
  const url = new URL((preferences.apiBaseUrl.get() ?? deployment.apiBaseUrl).replace(/\/$/, '') + path)
  url.search = queryText(query)
  return url
}

export async function requestOf(call: Call, token: string, signKey?: SignKey) {
  const { method, json, form, files } = call
  const headers = {
    ...(await commonHeaders(token)),
    ...(call.clientId && { 'X-cid': call.clientId }),
    // How the parts of a form with files are told apart, the browser adds by itself.
    ...(!files && { 'content-type': json === undefined ? formType : 'application/json' }),
    ...(signKey ? keySignature(call, signKey) : call.needSign && secretSignature(call)),
  }
  return { method, headers, body: json ?? (form && queryText(form)), signal: call.signal }
}

function keySignature(call: Call, { key, clientId }: SignKey): Record<string, string> {
  const now = serverNow()
  const signed = {
    method: call.method,
    path: addressOf(call).pathname,
    fields: mergeFields(call.query ?? {}, call.form ?? {}),
    body: call.json ?? '',
    timestamp: String(Math.floor(now / 1000)),
    nonce: makeNonce(now),
  }
  return {
    'X-cid': clientId,
    'X-timestamp': signed.timestamp,
    'X-nonce': signed.nonce,
    'X-sign': requestSignature(signed, key),
  }
}

const secretSignature = ({ query, form }: Call) => ({
  'X-sign': valuesSignature(query ?? form ?? {}, deployment.apiSecret),
})

function queryText(fields: Fields): string {
  const pairs = Object.entries(fields).flatMap(([key, value]) => valuesOf(value).map(each => [key, each]))
  return new URLSearchParams(pairs).toString()
}
