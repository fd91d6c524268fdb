/*
 * Serves the HTTP routes for signing in, for the profile and for leaving. The three ways in differ
 * only in how they come to a phone number or WeChat account; `users.arrive` then finds or makes
 * the user, and `signIn` starts the session and builds the answer. The two SMS routes share one
 * `SmsCodes`, so a code has to be made by the first before the second can accept it. Input that
 * does not hold ends in `refuse`, whose text the app shows.
 */
import { readEditTimes } from '../../src/base/editTimes'
import { jsonText } from '../../src/base/readers'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { lineOf } from '../door/Door'
import type { Params } from '../params'
import { ownPictures } from '../pictures/ownPictures'
import { isBehindCloud } from '../sync/syncRoutes'
import { isNameOfPlace, nameKey, soundsOfficial, withoutUnseen } from './nickNames'
import { SmsCodes } from './smsCodes'
import type { User } from './users'

const readEdits = jsonText(readEditTimes)

/** Signing in by code, carrier and WeChat; the profile; the end of an account. */
export function accountRoutes(parts: ServerParts) {
  const { api, users, places, anglers, outside, now, catches, syncRecords, tickets } = parts
  const codes = new SmsCodes(now)

  const signIn = ({ user, isNew }: { user: User; isNew: boolean }) => ({
    token: users.startSession(user.id, outside.areStandIns),
    isReg: isNew,
    id: user.id,
    nickName: user.nickName,
    avatarUrl: user.avatarUrl,
    admin: user.isAdmin ? 1 : 0,
    pid: '',
    phone: users.maskedPhone(user.id),
  })

  api.post('/v1/users/sendCodeGeeTest', { kind: 'code' }, async ({ params, client, request }) => {
    const phone = phoneIn(params)
    if (!(await outside.captchaSolved(params.text('passToken')))) refuse('请先完成滑块验证')
    // The code is bound to the client and line that asked, and the login hands over the same pair.
    // This comes after the captcha, so an unsolved one makes no code and sends nothing.
    const code = codes.make(phone, { client, line: lineOf(request.ip) })
    await outside.sendSms(phone, `【Ostrelle】您的验证码是${code}，5分钟内有效，请勿告诉他人。`)
  })

  api.post('/v1/users/login', ({ params, client, request }) => {
    const phone = phoneIn(params)
    // Checked before `arrive`, so that a wrong code makes no account.
    const used = codes.check(phone, { client, line: lineOf(request.ip) }, params.text('code') ?? '')
    const { user, isNew } = users.arrive('phone', phone)
    // The first login writes down whether the account was new. If its answer is lost and the same
    // code comes again, `arrive` finds the account and says false, but the kept true is what goes
    // out.
    used.isNew ??= isNew
    return signIn({ user, isNew: used.isNew })
  })

  api.post('/v1/users/oneLoginUni', async ({ params }) => {
    const told = await outside.phoneOfCarrierToken(params.text('accessToken'))
    const phone = plainNumber(told) ?? refuse('一键登录凭证已失效，请重试')
    return signIn(users.arrive('phone', phone))
  })

  api.post('/wx-users-mini/:appId/open/login', async ({ params }) => {
    // An empty account is refused like a missing one, hence `||` and not `??`; else such people
    // would share one account.
    const account = (await outside.wechatUserOfCode(params.text('code'))) || refuse('微信授权已失效，请重试')
    return signIn(users.arrive('wechat', account))
  })

  /** Comes when the phone has already forgotten its login, so the token is no header. */
  api.post('/v1/users/logout', { kind: 'withdrawal' }, ({ params }) =>
    users.endSession(params.text('token') ?? ''),
  )

  api.get('/v2/users/center', { signedIn: true }, ({ user: { isAdmin, ...user }, params }) => ({
    ...user,
    admin: isAdmin ? 1 : 0,
    phone: users.maskedPhone(user.id),
    isBehindCloud: isBehindCloud(parts, user.id, params),
  }))

  api.post('/v1/users/modifyInfo', { signedIn: true }, ({ params, user }) => {
    const nickName = withoutUnseen(params.text('nickName') ?? '')
    if (!nameKey(nickName)) refuse('请输入昵称')
    if (nickName.length > 20) refuse('昵称最多20个字')
    const profile = {
      nickName,
      province: params.text('province')?.slice(0, 20),
      city: params.text('city')?.slice(0, 20),
      avatarUrl: params.text('avatarUrl') && (ownPictures(params, 'avatarUrl')[0] ?? refuse('头像地址无效')),
    }
    // Both stand over all that he has ever said.
    const isRenamed = nickName !== user.nickName
    // A profile without a picture counts as unchanged, so somebody silenced can still save another
    // province or city under his old name.
    const isNew = isRenamed || (profile.avatarUrl ?? user.avatarUrl) !== user.avatarUrl
    if (isNew && anglers.silenceOf(user.id)) refuse('您已被禁言，暂时不能修改昵称和头像')
    if (isRenamed && isNameOfPlace(nickName, places)) refuse('这是地图上一个地点的名字，请换一个')
    if (isRenamed && soundsOfficial(nickName) && !tickets.isStaff(user.id))
      refuse('这个昵称像是官方或客服，请换一个')
    // False means that the name is taken. The edit times decide field by field, so a change that
    // arrives late does not undo a newer one.
    if (!users.changeProfile(user, profile, readEdits(params.text('edits'))))
      refuse('这个昵称已经有人用了，请换一个')
  })

  /** What would go with the account. */
  api.get('/v1/users/belongings', { signedIn: true }, ({ user }) => ({
    ...syncRecords.countThings(user.id),
    catches: catches.ownOf(user).totals().catches,
  }))

  api.get('/v1/users/destroyAccount', { signedIn: true, kind: 'withdrawal' }, ({ user }) =>
    users.remove(user.id),
  )

  /** For a phone that has things of other accounts: of whom can nobody come back? */
  api.post('/v1/users/areGone', { signedIn: true }, ({ params }) =>
    (params.text('ids') ?? '')
      .split(',')
      .slice(0, 100)
      .filter(id => !users.find(Number(id))),
  )

  /** What the app reports of its use, which nobody here reads. */
  api.post('/v1/users/appLog', () => undefined)
}

const isNumber = (text: string) => /^1\d{10}$/.test(text)

function phoneIn(params: Params): string {
  const phone = params.text('phone') ?? ''
  return isNumber(phone) ? phone : refuse('请输入正确的手机号')
}

/** As people type it. Services write it in several ways, and each would be an account of its own. */
function plainNumber(told?: string | null): string | undefined {
  // Blanks and hyphens go first, then the prefix: "+86 139-0000-0001" becomes "+8613900000001" and
  // then "13900000001". Null becomes an empty text and so no number.
  const number = String(told ?? '')
    .replace(/[\s-]/g, '')
    .replace(/^\+86/, '')
  return isNumber(number) ? number : undefined
}
