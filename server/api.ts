import { finished } from 'node:stream'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { MapSource } from '../src/shared/mapSource'
import { serverCode } from '../src/shared/serverCode'
import type { OutsideServices } from './account/standIns'
import type { User } from './account/users'
import {
  type Api,
  type Call,
  type Handler,
  hungUp,
  Refusal,
  type Register,
  type RouteOptions,
  refuse,
  WithMessage,
} from './answers'
import type { CatchWeather } from './catches/CatchWeather'
import { type Database, isBusy, whyNotWritten } from './database'
import type { Door } from './door/Door'
import type { DrawingOffice } from './drawing/DrawingOffice'
import { Params } from './params'
import { clientOf, type Signing } from './signing'
import type { Stores } from './stores'
import type { Nature } from './weather/nature'

declare module 'fastify' {
  interface FastifyRequest {
    /** Whose token came with it, if that holds. */
    user?: User
  }
}

/** What every feature's routes file is given, beside what the server remembers. */
export interface ServerParts extends Stores {
  api: Api
  database: Database
  door: Door
  office: DrawingOffice
  nature: Nature
  catchWeather: CatchWeather
  /** Captcha, carrier, WeChat and SMS. */
  outside: OutsideServices
  /** Of the operator's choice; without them the server draws its own. */
  realMaps?: MapSource[]
  /** Draws the photos of the phone that a browser plays; missing where none is played. */
  albumPainter?: DrawingOffice
  /** For what stands outside "/api": pages, pictures, map tiles. */
  app: FastifyInstance
  /** Milliseconds since 1970; a test sets its own clock. */
  now: () => number
}

const envelope = (code: number, msg: string, data: unknown = null) => ({ code, msg, data: data ?? null })

export function createApi(
  { app, users, door, now }: Pick<ServerParts, 'app' | 'users' | 'door' | 'now'>,
  signing: Signing,
): Api {
  /** Ahead of reading what the call brings. */
  async function admit(request: FastifyRequest, reply: FastifyReply, options: RouteOptions) {
    request.user = users.ofToken(tokenOf(request))
    // A key costs nothing, and phones take no reason why they don't get one.
    if (!options.unsigned) door.admit(request, reply, { ...options, userId: request.user?.id })
  }

  async function answer(request: FastifyRequest, options: RouteOptions, handler: Handler<never>) {
    // Before anything is done, since the phone repeats a request that was refused for its signature.
    if (!options.unsigned && !signing.accepts(request))
      refuse('签名验证失败，请重试', serverCode.signatureRefused)
    // Meanwhile the account may have gone, and nothing may come into its place.
    const user = request.user && users.find(request.user.id)
    // It ends the login on the phone, so it never goes to a guest.
    const token = tokenOf(request)
    if (!user && users.isSignedOut(token)) refuse('账号已退出登录，请重新登录', serverCode.signedOut)
    if (!user && token) refuse('登录状态已失效，请重新登录', serverCode.loginExpired)
    if (options.signedIn && !user) refuse('请先登录', serverCode.loginNeeded)
    if (options.admin && !user?.isAdmin) refuse('只有管理员可以这样做')
    const client = clientOf(request)
    const call = { params: Params.of(request), user, client, now: now(), request }
    const result = await handler(call as Call<never>)
    const message = result instanceof WithMessage ? result.text : '成功'
    return JSON.stringify(
      envelope(serverCode.success, message, result instanceof WithMessage ? null : result),
    )
  }

  /** Until a phone has taken it, an answer lies in memory. */
  function send(text: string, { user, ip }: FastifyRequest, reply: FastifyReply) {
    const leave = door.enter('answer', { userId: user?.id, ip }, text.length)
    finished(reply.raw, () => leave(0))
    return reply.type('application/json; charset=utf-8').send(text)
  }

  // The login travels in a header, by which no cache on the way tells people apart.
  app.addHook('onSend', async (request, reply) => {
    if (/^\/(api|stand-in)\//.test(request.url)) reply.header('cache-control', 'no-store')
  })

  const register =
    (method: 'GET' | 'POST'): Register =>
    (path: string, ...rest: [Handler<never>] | [RouteOptions, Handler<never>]) => {
      const [options, handler] = rest.length === 1 ? [{}, rest[0]] : rest
      app.route({
        method,
        url: `/api${path}`,
        bodyLimit: options.mostBytes,
        onRequest: (request, reply) => admit(request, reply, options),
        handler: async (request, reply) => send(await answer(request, options, handler), request, reply),
      })
    }
  return { get: register('GET'), post: register('POST') }
}

export const tokenOf = ({ headers }: FastifyRequest) => String(headers['x-token'] ?? '')

/** Logins, photos and catches: whoever runs the server is asked about these. */
const worthTelling =
  /^\/(upload|storage\/)|\/(users\/(login|oneLoginUni)|open\/login|catch\/(save|saveChat|shareChat))$/

/** Below "/api" every failure is an HTTP success with a code and a sentence. */
export function answerFailure(error: unknown, request: FastifyRequest, reply: FastifyReply) {
  const { code, message, status } = toRefusal(error, request)
  const path = request.url.split('?')[0]!
  // A proxy's log shows a success for all of them. The door tells of its own refusals.
  if (code !== serverCode.tooOften && worthTelling.test(path))
    console.warn(`Refused to ${request.ip}: ${path} (${message})`)
  // They tell of a file that could then not be read, and browsers would keep the failure in its place.
  for (const name of ['cache-control', 'content-encoding', 'content-type']) reply.removeHeader(name)
  return reply.status(isApiCall(request) ? 200 : status).send(envelope(code, message))
}

const isApiCall = ({ url }: FastifyRequest) => url.startsWith('/api/')

function toRefusal(error: unknown, request: FastifyRequest): Refusal {
  if (error instanceof Refusal) return error
  const notWritten = whyNotWritten(error)
  if (notWritten) {
    console.error(`Nothing can be saved: ${error instanceof Error && error.message}`)
    return new Refusal(notWritten, isBusy(error) ? serverCode.tooOften : serverCode.failed, 503)
  }
  const code = error instanceof Error && 'code' in error && String(error.code)
  if (code === 'ECONNRESET' || code === 'ERR_STREAM_PREMATURE_CLOSE') return hungUp()
  // An update of the app takes files away while phones ask for them.
  if (code === 'ENOENT' && !isApiCall(request)) return new Refusal('请求资源不存在', serverCode.failed, 404)
  const status = error instanceof Error && 'statusCode' in error ? Number(error.statusCode) : 500
  if (status === 413) return new Refusal('内容太大，无法提交', serverCode.failed, status)
  if (status < 500) return new Refusal('请求内容无法识别', serverCode.failed, status)
  console.error(`${request.method} ${request.url.split('?')[0]}`, error)
  return new Refusal('服务器开小差了，请稍后重试', serverCode.failed)
}
