import { randomBytes } from 'node:crypto'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { anyRecord } from '../src/base/readers'
import {
  apiVersionOfPath,
  type Fields,
  isAesKeyLength,
  mergeFields,
  requestSignature,
  sealSignKey,
} from '../src/net/signature'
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

const tables = `
  CREATE TABLE sign_keys (client TEXT, version TEXT, key TEXT NOT NULL, PRIMARY KEY (client, version));
  CREATE TABLE used_nonces (client TEXT, nonce TEXT, timestamp INTEGER NOT NULL, PRIMARY KEY (client, nonce));
  CREATE INDEX used_nonces_by_time ON used_nonces (timestamp);
`

/** Hands out the signing keys, one for each client id and API version, and checks what is signed with them. */
export class Signing {
  /** Keys and nonces that a full disk did not take: without them nobody could even read. */
  private readonly unstored: ExpiringMap<string>

  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    this.unstored = new ExpiringMap(now, 2 * day * 1000)
    database.tables('signing', [tables])
  }

  routes(api: Api) {
    for (const version of ['v1', 'v2', 'v3']) {
      api.get(`/${version}/security/signKey`, { unsigned: true }, ({ request }) => {
        const clientId = clientOf(request)
        if (!isAesKeyLength(clientId)) refuse('客户端标识无效')
        return sealSignKey(this.issueKey(clientId, version), clientId)
      })
    }
  }

  /** False for a request that is unsigned, altered, a day off or sent before. */
  accepts(request: FastifyRequest): boolean {
    const [path = ''] = request.url.split('?')
    const client = digest(clientOf(request))
    const key = this.keyOf(client, apiVersionOfPath(path))
    const timestamp = header(request, 'x-timestamp')
    const nonce = header(request, 'x-nonce')
    // Phone clocks are often wrong; a day's room costs nothing, as every nonce counts only once.
    const near = Math.abs(Number(timestamp) - this.seconds()) < day
    if (!key || !near || nonce === '') return false
    const signed = { method: request.method, path, fields: fieldsOf(request), timestamp, nonce }
    const expected = requestSignature({ ...signed, body: request.jsonText ?? '' }, key)
    return header(request, 'x-sign') === expected && this.isNew(client, nonce, Number(timestamp))
  }

  private issueKey(clientId: string, version: string): string {
    const client = digest(clientId)
    const known = this.keyOf(client, version)
    if (known) return known
    const key = randomBytes(32).toString('hex')
    const stored = this.database.runIfPossible('INSERT INTO sign_keys VALUES (?, ?, ?)', client, version, key)
    if (!stored) this.unstored.set(`${client} ${version}`, key)
    return key
  }

  private keyOf(client: string, version: string): string | undefined {
    const sql = 'SELECT key FROM sign_keys WHERE client = ? AND version = ?'
    return (
      this.database.get<{ key: string }>(sql, client, version)?.key ??
      this.unstored.get(`${client} ${version}`)
    )
  }

  private isNew(client: string, nonce: string, timestamp: number): boolean {
    const known = 'SELECT 1 FROM used_nonces WHERE client = ? AND nonce = ?'
    const unstored = `${client} nonce ${nonce}`
    if (this.database.has(known, client, nonce) || this.unstored.get(unstored)) return false
    this.database.runIfPossible('DELETE FROM used_nonces WHERE timestamp <= ?', this.seconds() - day)
    const sql = 'INSERT INTO used_nonces VALUES (?, ?, ?)'
    if (!this.database.runIfPossible(sql, client, nonce, timestamp)) this.unstored.set(unstored, nonce)
    return true
  }

  private seconds = () => Math.floor(this.now() / 1000)
}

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
