import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import type { MapSource } from '../src/map/mapSource'
import type { OutsideServices } from './account/standIns'
import type { User, Users } from './account/users'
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
import { type Database, whyNotWritten } from './database'
import { Params } from './params'
import { clientOf, type Signing } from './signing'
import type { Stores } from './stores'
import type { Nature } from './weather/nature'

/** What every feature's routes file is given, beside what the server remembers. */
export interface ServerParts extends Stores {
  api: Api
  database: Database
  nature: Nature
  catchWeather: CatchWeather
  /** Captcha, carrier, WeChat and SMS. */
  outside: OutsideServices
  /** Of the operator's choice; without them the server draws its own. */
  realMaps?: MapSource[]
  /** For files that can be made again; missing when everything stays in memory. */
  drawingsFolder?: string
  /** For what stands outside "/api": pages, pictures, map tiles. */
  app: FastifyInstance
  /** Milliseconds since 1970; a test sets its own clock. */
  now: () => number
}

const envelope = (code: number, msg: string, data: unknown = null) => ({ code, msg, data: data ?? null })

const codes = { done: 100, signatureRefused: 303, loginNeeded: 401, loginExpired: 403, failed: 500 }

export function createApi(
  { app, users, now }: Pick<ServerParts, 'app' | 'users' | 'now'>,
  signing: Signing,
): Api {
  async function answer(request: FastifyRequest, options: RouteOptions, handler: Handler<never>) {
    // Before anything is done, since the phone repeats a request that was refused for its signature.
    if (!options.unsigned && !signing.accepts(request)) refuse('签名验证失败，请重试', codes.signatureRefused)
    const user = userOf(request, users)
    if (options.signedIn && !user) refuse('请先登录', codes.loginNeeded)
    if (options.admin && !user?.isAdmin) refuse('只有管理员可以这样做')
    const client = clientOf(request)
    const call = { params: Params.of(request), user, client, now: now(), request }
    const result = await handler(call as Call<never>)
    return result instanceof WithMessage
      ? envelope(codes.done, result.text)
      : envelope(codes.done, '成功', result)
  }
  const register =
    (method: 'GET' | 'POST'): Register =>
    (path: string, ...rest: [Handler<never>] | [RouteOptions, Handler<never>]) => {
      const [options, handler] = rest.length === 1 ? [{}, rest[0]] : rest
      app.route({
        method,
        url: `/api${path}`,
        bodyLimit: options.mostBytes,
        handler: request => answer(request, options, handler),
      })
    }
  return { get: register('GET'), post: register('POST') }
}

/** A token that no longer holds ends the login on the phone, so that answer never goes to a guest. */
function userOf(request: FastifyRequest, users: Users): User | undefined {
  const token = request.headers['x-token']
  if (typeof token !== 'string' || token === '') return undefined
  return users.ofToken(token) ?? refuse('登录状态已失效，请重新登录', codes.loginExpired)
}

/** Below "/api" every failure is an HTTP success with a code and a sentence. */
export function answerFailure(error: unknown, request: FastifyRequest, reply: FastifyReply) {
  const { code, message, status } = toRefusal(error, request)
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
    return new Refusal(notWritten, codes.failed, 503)
  }
  const code = error instanceof Error && 'code' in error && String(error.code)
  if (code === 'ECONNRESET' || code === 'ERR_STREAM_PREMATURE_CLOSE') return hungUp()
  // An update of the app takes files away while phones ask for them.
  if (code === 'ENOENT' && !isApiCall(request)) return new Refusal('请求资源不存在', codes.failed, 404)
  const status = error instanceof Error && 'statusCode' in error ? Number(error.statusCode) : 500
  if (status === 413) return new Refusal('内容太大，无法提交', codes.failed, status)
  if (status < 500) return new Refusal('请求内容无法识别', codes.failed, status)
  console.error(`${request.method} ${request.url.split('?')[0]}`, error)
  return new Refusal('服务器开小差了，请稍后重试', codes.failed)
}
