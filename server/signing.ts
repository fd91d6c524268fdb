import { createHash, randomBytes } from 'node:crypto'
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { anyRecord } from '../src/common/values'
import {
  apiVersionOfPath,
  type Fields,
  isAesKeyLength,
  mergeFields,
  requestSignature,
  sealSignKey,
} from '../src/net/signature'
import { type Api, refuse } from './api'
import type { Database } from './database'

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
  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    database.tables('signing', [tables])
  }

  routes(api: Api) {
    for (const version of ['v1', 'v2', 'v3']) {
      api.get(`/${version}/security/signKey`, { unsigned: true }, ({ request }) => {
        const clientId = header(request, 'x-cid')
        if (!isAesKeyLength(clientId)) refuse('客户端标识无效')
        return sealSignKey(this.issueKey(clientId, version), clientId)
      })
    }
  }

  /** False for a request that is unsigned, altered, a day off or sent before. */
  accepts(request: FastifyRequest): boolean {
    const [path = ''] = request.url.split('?')
    const client = digest(header(request, 'x-cid'))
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
    this.database.run('INSERT INTO sign_keys VALUES (?, ?, ?)', client, version, key)
    return key
  }

  private keyOf(client: string, version: string): string | undefined {
    const sql = 'SELECT key FROM sign_keys WHERE client = ? AND version = ?'
    return this.database.get<{ key: string }>(sql, client, version)?.key
  }

  private isNew(client: string, nonce: string, timestamp: number): boolean {
    this.database.run('DELETE FROM used_nonces WHERE timestamp <= ?', this.seconds() - day)
    const sql = 'INSERT OR IGNORE INTO used_nonces VALUES (?, ?, ?)'
    return this.database.run(sql, client, nonce, timestamp).changes === 1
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

/** Client ids open the keys, so they are not kept themselves. */
const digest = (clientId: string) => createHash('sha256').update(clientId).digest('hex')
