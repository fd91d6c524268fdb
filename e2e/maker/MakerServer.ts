import { readFileSync } from 'node:fs'
import { extname } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import fastify, { type FastifyReply, type FastifyRequest } from 'fastify'
import { builtApp } from '../world'
import { Answers, done } from './Answers'
import { complaintsOf } from './complaints'
import { askedOf, sealed, signatureOf } from './requests'

const signKey = 'a-key-of-the-makers-server'

/**
 * Stands in for the maker's server where our own knows too much: it has the documented calls and nothing beyond,
 * answers as oddly as the documents allow, and checks signatures by code of its own.
 */
export class MakerServer {
  readonly answers = new Answers()
  /** What phones have asked that the documents don't know. */
  readonly complaints = new Set<string>()
  private readonly losses: string[] = []
  readonly app = fastify({ forceCloseConnections: true, bodyLimit: 8 * 1024 * 1024 })

  constructor() {
    this.app.removeAllContentTypeParsers()
    this.app.addContentTypeParser('*', { parseAs: 'buffer' }, (_, body, next) => next(null, body))
    this.app.all('/api/*', (request, reply) => this.answer(request, reply))
    this.app.put('/storage/photos/:name', (request, reply) => this.store(request, reply))
    this.app.post('/storage/uploads', (request, reply) => this.upload(request, reply))
    this.app.get('/storage/*', ({ url }, reply) => sendPicture(url, reply))
    this.app.get('/tiles/*', ({ url }) => this.refuse(`${url} is unknown`))
    this.app.get('/*', ({ url }, reply) => sendAppFile(url, reply))
  }

  start = (): Promise<string> => this.app.listen({ port: 0, host: '127.0.0.1' })

  /** The server will do what it is asked for in the next such call, but its answer gets lost. */
  loseAnswer(path: string) {
    this.losses.push(path)
  }

  close = () => this.app.close()

  private answer(request: FastifyRequest, reply: FastifyReply) {
    const path = request.url.slice('/api'.length).split('?')[0] ?? ''
    if (path.endsWith('/security/signKey')) return done(sealed(signKey, String(request.headers['x-cid'])))
    const call = `${request.method} ${path.replace(/(?<=\/(news\/detail|getUpToken|wx-users-mini)\/)[^/]+/, '*')}`
    const asked = askedOf(request)
    const complaints = complaintsOf(call, asked)
    if (request.headers['x-sign'] !== signatureOf(request, signKey)) complaints.push('wrong signature')
    if (complaints.length > 0) return this.refuse(`${call}: ${complaints.join()}`)
    const answer = withNumbers(this.answers.to(call, asked))
    if (!this.losses.includes(path)) return reply.type('application/json').send(answer)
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

  /** Judges a file by its ending. */
  private async upload({ body, headers }: FastifyRequest, reply: FastifyReply) {
    const form = await new Response(body as Buffer<ArrayBuffer>, {
      headers: { 'content-type': headers['content-type'] ?? '' },
    }).formData()
    const { name } = form.get('file') as File
    if (/\.(jpg|png)$/.test(name) && form.get('authorization') === '凭证' && form.get('policy') === '许可')
      return { url: `/storage/uploads/${name}` }
    this.complaints.add(`upload: ${name}`)
    return reply.status(403).send({ msg: '文件类型不支持' })
  }
}

/** Its ids are numbers. */
const withNumbers = (answer: unknown) => JSON.stringify(answer).replace(/"(179\d{16})"/g, '$1')

const picture = createCanvas(256, 256).toBuffer('image/png')

/** The host knows pictures in one size, and under no other address. */
const sendPicture = (url: string, reply: FastifyReply) =>
  url.includes('!') ? reply.status(404).send() : reply.type('image/png').send(picture)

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
