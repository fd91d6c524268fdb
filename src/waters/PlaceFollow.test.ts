/*
 * Checks that following a place stays right when the server made the switch but its answer was
 * lost. A fake server that can only toggle stands in for the network, and each case taps twice,
 * once with the answer lost and once with the network back.
 */
import 'fake-indexeddb/auto'
import { runInAction } from 'mobx'
import { expect, test, vi } from 'vitest'
import { PageLife } from '../common/PageLife'
import { networkFailure } from '../net/errors'
import { placeKind } from '../shared/placeKind'
import { openPreferences } from '../store/preferences'
import { session } from '../store/session'
import { memoryStorage } from '../store/storage'
import { PlaceFollow } from './PlaceFollow'

/** Only switches. Before an answer is back, the phone may lose its network. */
const server = vi.hoisted(() => ({ followed: false, reached: true, losesAnswer: false }))
vi.mock('../common/popups/dialogs', () => ({}))
// `vi.mock` is lifted above the imports, so `server` has to come from `vi.hoisted` to exist in
// time.
vi.mock('../net/api', () => ({
  apiGet: async (path: string) => {
    if (!server.reached) throw networkFailure()
    if (path.endsWith('setWaterFollowed')) {
      server.followed = !server.followed
      // The switch is already made when the connection drops, so the caller sees a failure
      // although the state has changed.
      server.reached = !server.losesAnswer
      if (!server.reached) throw networkFailure()
    }
    return { code: 100, data: server.followed ? [{ id: 7, type: 8, lat: 24, lon: 118 }] : [] }
  },
}))

test.each([
  [false, '收藏', '已收藏'],
  [true, '已收藏', '收藏'],
])(
  'after a lost answer a second tap does what the first was to do (followed: %s)',
  async (followed, before, after) => {
    Object.assign(server, { followed, reached: true, losesAnswer: true })
    await openPreferences(
      memoryStorage({ user_info: JSON.stringify({ id: `${followed}` }), is_logged_in: 'true' }),
    )
    runInAction(() => {
      session.token = `${followed}`
    })
    const place = { id: '7', placeType: placeKind.spot, reviewType: 8, name: '白城礁石' }
    const follow = new PlaceFollow(new PageLife(), () => place)
    await vi.waitFor(() => expect(follow.label).toBe(before))

    await follow.followPlace()
    // Starting unfollowed, the server now follows while the label still says it doesn't.
    expect([server.followed, follow.label]).toEqual([!followed, before])
    Object.assign(server, { reached: true, losesAnswer: false })
    await follow.followPlace()
    // The server's state must not move again: a blind second toggle would undo the first.
    expect([server.followed, follow.label]).toEqual([!followed, after])
  },
)
