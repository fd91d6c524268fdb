import { createHash, createHmac, randomBytes } from 'node:crypto'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { anyRecord } from '../src/base/readers'
import { sealSignKey } from '../src/shared/sealedKey'
import {
  apiVersionOfPath,
  type Fields,
  isAesKeyLength,
  mergeFields,
  requestSignature,
} from '../src/shared/signature'
import { type Api, refuse } from './answers'
import type { Database } from './database'
import { ExpiringMap } from './ExpiringMap'

declare module 'fastify' {
  interface FastifyRequest {
    /** The JSON body as it travelled, since that text is what was signed. */
    jsonText?: string
  }
}

const day = 24 * 3600

const table = 'CREATE TABLE signing_secret (secret TEXT NOT NULL)'

/**
 * Hands out the signing keys, one for each client id and API version, and checks what is signed with them. The keys
 * are worked out from a secret: stored ones would pile up with every caller.
 */
export class Signing {
  /** Digests of the nonces that calls have brought, as small as can be, until those calls are too old anyway. */
  private readonly nonces: ExpiringMap<true>

  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    this.nonces = new ExpiringMap(now, 2 * day * 1000)
    const makeSecret = () =>
      void database.run('INSERT INTO signing_secret VALUES (?)', randomBytes(32).toString('hex'))
    database.tables('signing', [table, makeSecret])
  }

  routes(api: Api) {
    for (const version of ['v1', 'v2', 'v3']) {
      api.get(`/${version}/security/signKey`, { unsigned: true }, ({ request }) => {
        const clientId = clientOf(request)
        if (!isAesKeyLength(clientId)) refuse('客户端标识无效')
        return sealSignKey(this.keyOf(clientId, version), clientId)
      })
    }
  }

  /** False for a request that is unsigned, altered, a day off or sent before. */
  accepts(request: FastifyRequest): boolean {
    const [path = ''] = request.url.split('?')
    const clientId = clientOf(request)
    const timestamp = header(request, 'x-timestamp')
    const nonce = header(request, 'x-nonce')
    // Phone clocks are often wrong; a day's room costs nothing, as every nonce counts only once.
    const near = Math.abs(Number(timestamp) - this.seconds()) < day
    if (!near || nonce === '') return false
    const signed = { method: request.method, path, fields: fieldsOf(request), timestamp, nonce }
    const key = this.keyOf(clientId, apiVersionOfPath(path))
    const expected = requestSignature({ ...signed, body: request.jsonText ?? '' }, key)
    const isSigned = header(request, 'x-sign') === expected
    return isSigned && this.isNew(digestOfNonce(clientId, nonce))
  }

  private keyOf(clientId: string, version: string): string {
    const { secret } = this.database.get<{ secret: string }>('SELECT secret FROM signing_secret')!
    return createHmac('sha256', secret).update(`${version} ${clientId}`).digest('hex')
  }

  private isNew(nonce: string): boolean {
    if (this.nonces.get(nonce)) return false
    this.nonces.set(nonce, true)
    return true
  }

  private seconds = () => Math.floor(this.now() / 1000)
}

const digestOfNonce = (client: string, nonce: string) =>
  createHash('sha256').update(`${client} ${nonce}`).digest('base64url').slice(0, 22)

/** Keeps the text of JSON bodies beside what they say. */
export function keepJsonText(app: FastifyInstance) {
  const parse = app.getDefaultJsonParser('error', 'error')
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (request, body, done) => {
    request.jsonText = String(body)
    if (body === '') done(null, undefined)
    else parse(request, request.jsonText, done)
  })
}

function fieldsOf(request: FastifyRequest): Fields {
  const isForm = request.headers['content-type']?.includes('application/x-www-form-urlencoded')
  // The parsers of query and form give texts and lists of texts only.
  const query = anyRecord(request.query) as Fields
  return isForm ? mergeFields(query, (anyRecord(request.body) ?? {}) as Fields) : query
}

const header = (request: FastifyRequest, name: string) => String(request.headers[name] ?? '').trim()

export const clientOf = (request: FastifyRequest) => header(request, 'x-cid')
