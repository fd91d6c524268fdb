import { readFileSync } from 'node:fs'
import { extname } from 'node:path'
import fastify, { type FastifyReply, type FastifyRequest } from 'fastify'
import { builtApp } from '../world'
import { Answers, done } from './Answers'
import { askedOf, sealed, signatureOf } from './requests'

const signKey = 'a-key-of-the-makers-server'

/**
 * Stands in for the maker's server where our own knows too much: it has the documented calls and nothing beyond,
 * and checks signatures by code of its own.
 */
export class MakerServer {
  readonly answers = new Answers()
  /** What phones have asked that the documents don't know. */
  readonly complaints = new Set<string>()
  private readonly losses: string[] = []
  private readonly app = fastify({ forceCloseConnections: true })

  async start(): Promise<string> {
    this.app.removeAllContentTypeParsers()
    this.app.addContentTypeParser('*', { parseAs: 'buffer' }, (_, body, next) => next(null, body))
    this.app.all('/api/*', (request, reply) => this.answer(request, reply))
    this.app.put('/storage/photos/:name', (request, reply) => this.store(request, reply))
    this.app.get('/storage/*', ({ url }, reply) => sendPicture(url, reply))
    this.app.get('/*', ({ url }, reply) => sendAppFile(url, reply))
    return this.app.listen({ port: 0, host: '127.0.0.1' })
  }

  /** The server will do what it is asked for in the next such call, but its answer gets lost. */
  loseAnswer(path: string) {
    this.losses.push(path)
  }

  close = () => this.app.close()

  private answer(request: FastifyRequest, reply: FastifyReply) {
    const path = request.url.slice('/api'.length).split('?')[0] ?? ''
    if (path.endsWith('/security/signKey')) return done(sealed(signKey, String(request.headers['x-cid'])))
    const call = this.answers.calls[`${request.method} ${path}`]
    if (!call) return this.refuse(`${request.method} ${path} is unknown`)
    if (request.headers['x-sign'] !== signatureOf(request, signKey))
      return this.refuse(`${path}: wrong signature`)
    const asked = askedOf(request)
    const wrong = wrongNames(call.asks, new Set(asked.keys()))
    if (wrong.length > 0) return this.refuse(`${path}: ${wrong.join()}`)
    const answer = call.gives(asked)
    if (!this.losses.includes(path)) return answer
    this.losses.splice(this.losses.indexOf(path), 1)
    reply.hijack()
    // A browser by itself repeats a call whose answer has not begun.
    reply.raw.writeHead(200).write('{', () => reply.raw.destroy())
  }

  private refuse(complaint: string) {
    this.complaints.add(complaint)
    return { code: 500, msg: '请求有误', data: null }
  }

  /** Only who says the same of the photo as when he asked for its address may put it there. */
  private store({ url, headers }: FastifyRequest, reply: FastifyReply) {
    const about = ['lon', 'lat', 'fishtime'].map(name => headers[`x-oss-meta-${name}`] ?? '').join()
    const taken = this.answers.takesPhoto(Number(/\d+/.exec(url)?.[0]), about)
    if (!taken) this.complaints.add(`photo: ${about}`)
    return reply.status(taken ? 200 : 403).send()
  }
}

/** Names of fields that are missing, and of those that nobody knows. */
function wrongNames(documented: string, sent: Set<string>): string[] {
  const names = documented.split(/\s+/).filter(Boolean)
  const missing = names.filter(name => !name.endsWith('?') && !sent.has(name)).map(name => `no ${name}`)
  const known = new Set(names.map(name => name.replace('?', '')))
  return [...missing, ...[...sent].filter(name => !known.has(name))]
}

const onePixel = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNkqPv/HwAEhgKAnwJBJQAAAABJRU5ErkJggg==',
  'base64',
)

/** The host knows pictures in one size, and under no other address. */
const sendPicture = (url: string, reply: FastifyReply) =>
  url.includes('!') ? reply.status(404).send() : reply.type('image/png').send(onePixel)

const types: Record<string, string> = {
  '.js': 'text/javascript',
  '.css': 'text/css',
  '.html': 'text/html',
  '.svg': 'image/svg+xml',
  '.wasm': 'application/wasm',
}

/** The built app, as the setting `VITE_SERVER=maker` would have built it. */
function sendAppFile(url: string, reply: FastifyReply) {
  const path = extname(url) ? url : '/index.html'
  const type = types[extname(path)]
  const file = readFileSync(builtApp + path)
  const content = /start-.*js$/.test(path) ? withSetting(file.toString()) : file
  return reply.type(type ?? 'application/octet-stream').send(content)
}

function withSetting(script: string): string {
  const settings = '{BASE_URL:'
  if (!script.includes(settings)) throw new Error('The built app no longer has its settings where they were.')
  return script.replaceAll(settings, '{VITE_SERVER:"maker",BASE_URL:')
}
