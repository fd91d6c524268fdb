import { randomInt } from 'node:crypto'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { minuteMs } from '../../src/base/chinaTime'
import { refuse } from '../answers'
import type { Door } from '../door/Door'
import { ExpiringMap } from '../ExpiringMap'
import { OneTimeTokens } from '../OneTimeTokens'
import { Params } from '../params'

type Told<T> = T | Promise<T>

/** What the login asks services of others. Each of their tokens counts once. */
export interface RealServices {
  captchaSolved(passToken?: string): Told<boolean>
  /** The number of the phone that the carrier vouches for. */
  phoneOfCarrierToken(token?: string): Told<string | undefined>
  /** The WeChat user who authorised the app. */
  wechatUserOfCode(code?: string): Told<string | undefined>
  sendSms(phone: string, text: string): Told<void>
}

export interface OutsideServices extends RealServices {
  /** They vouch for whatever they are told, so anybody can sign in as anybody. */
  areStandIns: boolean
}

/** How far the slider may be off, in hundredths of the picture's width. */
const tolerance = 3

const asGuest = (door: Door) => ({
  onRequest: async (request: FastifyRequest, reply: FastifyReply) => door.admit(request, reply),
})

/** The slider that the app shows. It keeps nobody out who writes a program for it. */
export function playCaptcha(app: FastifyInstance, door: Door, now: () => number) {
  const gaps = new OneTimeTokens<number>(now)
  const solved = new OneTimeTokens<true>(now)
  app.get('/stand-in/captcha', asGuest(door), () => {
    const gap = randomInt(30, 82)
    return { lotNumber: gaps.give(gap), gap, height: randomInt(12, 68) }
  })
  app.post('/stand-in/captcha', asGuest(door), request => {
    const params = Params.of(request)
    const gap = gaps.redeem(params.text('lotNumber')) ?? Number.NaN
    const near = Math.abs((params.number('position') ?? Number.NaN) - gap) <= tolerance
    return near ? { passToken: solved.give(true) } : refuse('验证失败，请重试', 403)
  })
  return { captchaSolved: (passToken?: string) => solved.redeem(passToken) === true }
}

/** Plays captcha service, carrier, WeChat and SMS network for a phone that is simulated in a browser. */
export function playOutsideServices(app: FastifyInstance, door: Door, now: () => number): OutsideServices {
  const carrierTokens = new OneTimeTokens<string>(now)
  const wechatCodes = new OneTimeTokens<string>(now)
  const messages = new ExpiringMap<string[]>(now, 5 * minuteMs)

  app.post('/stand-in/carrier', asGuest(door), request => ({ token: carrierTokens.give(phoneOf(request)) }))
  app.post('/stand-in/wechat', asGuest(door), request => {
    const account = short(request, 'account') ?? refuse('缺少微信账号', 400)
    return { code: wechatCodes.give(account) }
  })
  app.post('/stand-in/sms', asGuest(door), request => {
    return { messages: messages.takeOut(phoneOf(request)) ?? [] }
  })

  return {
    areStandIns: true,
    ...playCaptcha(app, door, now),
    phoneOfCarrierToken: token => carrierTokens.redeem(token),
    wechatUserOfCode: code => wechatCodes.redeem(code),
    sendSms: (phone, text) => messages.set(phone, [...(messages.get(phone) ?? []), text]),
  }
}

/** Without the stand-ins nobody vouches for anybody, so nobody can sign in. */
export const noOutsideServices: OutsideServices = {
  areStandIns: false,
  captchaSolved: () => false,
  phoneOfCarrierToken: () => undefined,
  wechatUserOfCode: () => undefined,
  sendSms: () => refuse('短信服务未配置'),
}

const phoneOf = (request: FastifyRequest) => short(request, 'phone') ?? refuse('缺少手机号', 400)

/** What is kept for minutes has to be short. */
function short(request: FastifyRequest, name: string): string | undefined {
  const value = Params.of(request).text(name)
  return value && value.length <= 100 ? value : undefined
}
