/*
 * Lets a signed-in user follow or unfollow another, and an admin mute or ban one, with the lasting
 * state kept by `anglers`; unknown users, oneself and fellow admins are refused before anything is
 * written.
 */
import { yesNo } from '../../src/base/readers'
import { refuse, withMessage } from '../answers'
import type { ServerParts } from '../api'
import type { Silence } from './anglers'

const silences: Record<number, Silence> = { 1: 'muted', 2: 'banned' }

export function anglerRoutes({ api, anglers, users }: ServerParts) {
  api.get('/v1/plaza/attentionUsers', { signedIn: true }, ({ params, user }) => {
    const angler = users.find(params.whole('id') ?? 0) ?? refuse('用户不存在')
    if (angler.id === user.id) refuse('不能关注自己')
    // Where `yesNo` yields undefined, the present state flips; a stated wish gives the same result
    // when the request is repeated.
    const isFollowed = anglers.toggleFollow(angler.id, user, yesNo(params.all.wanted))
    return withMessage(isFollowed ? '关注成功' : '已取消关注')
  })

  // Apps that name no mode mean the milder one.
  api.get('/v1/users/noTalking', { signedIn: true, admin: true, kind: 'withdrawal' }, ({ params, user }) => {
    const angler = users.find(params.whole('id') ?? 0) ?? refuse('用户不存在')
    if (angler.isAdmin) refuse('不能禁言管理员')
    // Mode 2 bans, while 3 finds no word and is refused before `silence` stores anything.
    const word = silences[params.whole('mode') ?? 1] ?? refuse('操作无法识别')
    anglers.silence(angler.id, word, user.id)
  })
}
