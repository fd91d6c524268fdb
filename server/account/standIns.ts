import { randomInt } from 'node:crypto'
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { minuteMs } from '../../src/base/chinaTime'
import { refuse } from '../answers'
import type { Door } from '../door/Door'
import { ExpiringMap } from '../ExpiringMap'
import { OneTimeTokens } from '../OneTimeTokens'
import { Params } from '../params'

/** What the login asks services of others. Each of their tokens counts once. */
export interface OutsideServices {
  /** They vouch for whatever they are told, so anybody can sign in as anybody. */
  areStandIns: boolean
  captchaSolved(passToken?: string): boolean
  /** The number of the phone that the carrier vouches for. */
  phoneOfCarrierToken(token?: string): string | undefined
  /** The WeChat user who authorised the app. */
  wechatUserOfCode(code?: string): string | undefined
  sendSms(phone: string, text: string): void
}

/** How far the slider may be off, in hundredths of the picture's width. */
const tolerance = 3

/** Plays captcha service, carrier, WeChat and SMS network for a phone that is simulated in a browser. */
export function playOutsideServices(app: FastifyInstance, door: Door, now: () => number): OutsideServices {
  const asGuest = {
    onRequest: async (request: FastifyRequest, reply: FastifyReply) => door.admit(request, reply),
  }
  const gaps = new OneTimeTokens<number>(now)
  const solved = new OneTimeTokens<true>(now)
  const carrierTokens = new OneTimeTokens<string>(now)
  const wechatCodes = new OneTimeTokens<string>(now)
  const messages = new ExpiringMap<string[]>(now, 5 * minuteMs)

  app.get('/stand-in/captcha', asGuest, () => {
    const gap = randomInt(30, 82)
    return { lotNumber: gaps.give(gap), gap, height: randomInt(12, 68) }
  })
  app.post('/stand-in/captcha', asGuest, request => {
    const params = Params.of(request)
    const gap = gaps.redeem(params.text('lotNumber')) ?? Number.NaN
    const near = Math.abs((params.number('position') ?? Number.NaN) - gap) <= tolerance
    return near ? { passToken: solved.give(true) } : refuse('验证失败，请重试', 403)
  })
  app.post('/stand-in/carrier', asGuest, request => ({ token: carrierTokens.give(phoneOf(request)) }))
  app.post('/stand-in/wechat', asGuest, request => {
    const account = short(request, 'account') ?? refuse('缺少微信账号', 400)
    return { code: wechatCodes.give(account) }
  })
  app.post('/stand-in/sms', asGuest, request => {
    return { messages: messages.takeOut(phoneOf(request)) ?? [] }
  })

  return {
    areStandIns: true,
    captchaSolved: passToken => solved.redeem(passToken) === true,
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
