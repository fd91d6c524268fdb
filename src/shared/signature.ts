import { hmac } from '@noble/hashes/hmac.js'
import { md5, sha1 } from '@noble/hashes/legacy.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, randomBytes, utf8ToBytes } from '@noble/hashes/utils.js'

// Used by the app and by the server alike. The browser's own digests have no MD5 and are missing on plain http.

type FieldValue = string | number | boolean | null | undefined
/** Query or form fields; a list stands for a repeated key, a missing value is not sent. */
export type Fields = Record<string, FieldValue | readonly FieldValue[]>

interface SignedRequest {
  method: string
  path: string
  /** Query and form fields together. */
  fields: Fields
  /** The JSON text exactly as it travels; empty for everything else. */
  body: string
  /** Seconds since 1970. */
  timestamp: string
  nonce: string
}

export function requestSignature(request: SignedRequest, key: string): string {
  const lines = [
    request.method.toUpperCase(),
    request.path,
    canonicalQuery(request.fields),
    bytesToHex(sha256(utf8ToBytes(request.body))),
    request.timestamp,
    request.nonce,
  ]
  return bytesToHex(hmac(sha256, utf8ToBytes(key), utf8ToBytes(lines.join('\n'))))
}

/** The older signature: values without their keys, and a secret that every copy of the app shares. */
export function valuesSignature(fields: Record<string, unknown>, secret: string): string {
  const values = Object.values(fields).filter(value => value === false || Boolean(value))
  const text = `${values.map(String).sort().join('&')}&${secret}`
  return bytesToHex(sha1(utf8ToBytes(bytesToHex(md5(utf8ToBytes(text))))))
}

export function canonicalQuery(fields: Fields): string {
  return Object.keys(fields)
    .sort()
    .flatMap(key =>
      valuesOf(fields[key])
        .sort()
        .map(value => `${percentEncoded(key)}=${percentEncoded(value)}`),
    )
    .join('&')
}

export function valuesOf(value: Fields[string]): string[] {
  const values = Array.isArray(value) ? value : [value]
  return values.filter(each => each !== null && each !== undefined).map(String)
}

/** A key that stands in both keeps the values of both. */
export function mergeFields(query: Fields, form: Fields): Fields {
  const merged = { ...query }
  for (const [key, value] of Object.entries(form)) {
    merged[key] = key in query ? [...valuesOf(query[key]), ...valuesOf(value)] : value
  }
  return merged
}

const percentEncoded = (text: string) =>
  encodeURIComponent(text.replace(/\p{Surrogate}/gu, '\uFFFD')).replace(
    /[!'()]/g,
    mark => `%${mark.charCodeAt(0).toString(16).toUpperCase()}`,
  )

export const apiVersionOfPath = (path: string) => /^\/api\/(v\d+)\//.exec(path)?.[1] ?? 'v1'

export function makeNonce(now: number): string {
  return now + toBase64(randomBytes(16)).replaceAll('+', '-').replaceAll('/', '_')
}

/** Only these can open a delivered signing key. */
export const isAesKeyLength = (text: string) => [16, 24, 32].includes(utf8ToBytes(text).length)

export const toBase64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes))
