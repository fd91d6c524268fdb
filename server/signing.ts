import { createHash, createHmac, randomBytes } from 'node:crypto'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { anyRecord } from '../src/base/readers'
import {
  apiVersionOfPath,
  type Fields,
  isAesKeyLength,
  mergeFields,
  requestSignature,
  sealSignKey,
} from '../src/shared/signature'
import { type Api, refuse } from './answers'
import type { Database } from './database'
import { digest } from './digest'
import { ExpiringMap } from './ExpiringMap'

declare module 'fastify' {
  interface FastifyRequest {
    /** The JSON body as it travelled, since that text is what was signed. */
    jsonText?: string
  }
}

const day = 24 * 3600

/** Every call leaves a nonce, so they are as small as can be, whatever a caller sends. */
const tables = `
  CREATE TABLE signing_secret (secret TEXT NOT NULL);
  CREATE TABLE nonce_digests (digest TEXT PRIMARY KEY, timestamp INTEGER NOT NULL) WITHOUT ROWID;
  CREATE INDEX nonce_digests_by_time ON nonce_digests (timestamp);
`

/**
 * Hands out the signing keys, one for each client id and API version, and checks what is signed with them. The keys
 * are worked out from a secret: stored ones would pile up with every caller.
 */
export class Signing {
  /** Each call brings a nonce. The last ones are known here, and go to the disk together. */
  private readonly unstored: ExpiringMap<number>

  private readonly storing: NodeJS.Timeout

  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    this.unstored = new ExpiringMap(now, 2 * day * 1000)
    this.storing = setInterval(this.storeNonces, 3000).unref()
    const makeSecret = () =>
      void database.run('INSERT INTO signing_secret VALUES (?)', randomBytes(32).toString('hex'))
    database.tables('signing', [tables, makeSecret])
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
    return isSigned && this.isNew(digestOfNonce(digest(clientId), nonce), Number(timestamp))
  }

  private keyOf(clientId: string, version: string): string {
    const { secret } = this.database.get<{ secret: string }>('SELECT secret FROM signing_secret')!
    return createHmac('sha256', secret).update(`${version} ${clientId}`).digest('hex')
  }

  private isNew(nonce: string, timestamp: number): boolean {
    const known = 'SELECT 1 FROM nonce_digests WHERE digest = ?'
    if (this.unstored.get(nonce) || this.database.has(known, nonce)) return false
    this.unstored.set(nonce, timestamp)
    return true
  }

  /** What a full disk doesn't take stays here: without it nobody could even read. */
  private readonly storeNonces = () => {
    const { keys } = this.unstored
    if (keys.length === 0) return
    const nonces = JSON.stringify(keys.map(key => [key, this.unstored.get(key)]))
    this.database.runIfPossible('DELETE FROM nonce_digests WHERE timestamp <= ?', this.seconds() - day)
    const sql = 'INSERT OR IGNORE INTO nonce_digests SELECT value ->> 0, value ->> 1 FROM json_each(?)'
    if (this.database.runIfPossible(sql, nonces)) for (const key of keys) this.unstored.takeOut(key)
  }

  close = () => {
    clearInterval(this.storing)
    this.storeNonces()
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
