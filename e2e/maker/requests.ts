import { createCipheriv, createHash, createHmac, randomBytes } from 'node:crypto'
import type { FastifyRequest } from 'fastify'

// Written from the description alone: the app and our own server share their code, and would be wrong together.

export function signatureOf(request: FastifyRequest, key: string): string {
  const lines = [
    request.method,
    request.url.split('?')[0],
    fieldsOf(request)
      .sort(([a, b], [c, d]) => (a === c ? compare(b, d) : compare(a, c)))
      .map(pair => pair.map(escaped).join('='))
      .join('&'),
    createHash('sha256')
      .update(isJson(request) ? String(request.body) : '')
      .digest('hex'),
    request.headers['x-timestamp'],
    request.headers['x-nonce'],
  ]
  return createHmac('sha256', key).update(lines.join('\n')).digest('hex')
}

const isJson = ({ headers }: FastifyRequest) => headers['content-type'] === 'application/json'
const isForm = ({ headers }: FastifyRequest) =>
  headers['content-type'] === 'application/x-www-form-urlencoded'

/** Of the address and of a form. */
const fieldsOf = (request: FastifyRequest): [string, string][] => [
  ...new URL(request.url, 'http://maker').searchParams,
  ...new URLSearchParams(isForm(request) ? String(request.body ?? '') : ''),
]

/** The fields of a JSON body, too, each as its text. */
export function askedOf(request: FastifyRequest): URLSearchParams {
  const said: object = isJson(request) ? JSON.parse(String(request.body)) : {}
  const written = Object.entries(said).map(([name, value]) => [name, JSON.stringify(value)])
  return new URLSearchParams([...fieldsOf(request), ...written])
}

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)

const escaped = (text: string) =>
  [...Buffer.from(text)]
    .map(byte => [String.fromCharCode(byte), byte.toString(16).toUpperCase().padStart(2, '0')] as const)
    .map(([letter, hex]) => (/[\w.~*-]/.test(letter) ? letter : `%${hex}`))
    .join('')

/** A signing key, as only the phone with this id can read it. */
export function sealed(key: string, clientId: string): string {
  const start = randomBytes(16)
  const cipher = createCipheriv(`aes-${clientId.length * 8}-cbc`, clientId, start)
  return Buffer.concat([start, cipher.update(key), cipher.final()]).toString('base64')
}
