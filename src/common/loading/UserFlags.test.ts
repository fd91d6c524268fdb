/*
 * Sets answers to questions against taps by the moments that `asking` and `change` draw from one
 * count. `signedInAs` fills the preferences and the session, and each test begins with a new
 * `UserFlags` for the account `li`. Questions are numbered before their answers are given to
 * `learn` or `learnAll`, so a test can let an old answer come after a newer tap or after another
 * login.
 */
import { runInAction } from 'mobx'
import { beforeEach, expect, test, vi } from 'vitest'
import { openPreferences } from '../../store/preferences'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { UserFlags } from './UserFlags'

const signedInAs = async (id: string) => {
  await openPreferences(memoryStorage({ user_info: JSON.stringify({ id }), is_logged_in: 'true' }))
  runInAction(() => {
    session.token = id
  })
}
let flags: UserFlags
beforeEach(async () => {
  await signedInAs('li')
  flags = new UserFlags()
})

test('an answer to a question older than the tap does not undo the tap', async () => {
  const detail = flags.asking()
  const list = flags.asking()
  // The tap gets a later moment than both questions, so neither the false of `detail` nor the
  // missing `lake` in `list` counts. `pier` was never tapped and takes its mark from that same old
  // list.
  await flags.change('lake', async () => true)
  flags.learn(detail, 'lake', false)
  flags.learnAll(list, ['pier'])
  expect([flags.has('lake'), flags.has('pier')]).toEqual([true, true])
  flags.learnAll(flags.asking(), ['pier'])
  expect(flags.has('lake')).toBe(false)
})

test('nothing is known until somebody tells; a whole list tells of everything', () => {
  flags.learn(flags.asking(), 'pier', true)
  expect([flags.has('pier'), flags.has('lake')]).toEqual([true, undefined])
  // An empty list still tells something: `pier` is known and set to false, while `lake` was never
  // heard of and becomes false through `complete`.
  flags.learnAll(flags.asking(), [])
  expect([flags.has('pier'), flags.has('lake')]).toEqual([false, false])
})

test('another account knows nothing of it, however late an answer or a tap ends', async () => {
  const asked = flags.asking()
  flags.learn(asked, 'pier', true)
  await flags.change('lake', async () => {
    // The login changes while the tap is on its way, so `change` finds another `emptied` than at
    // its start and drops the result.
    await signedInAs('wang')
    return true
  })
  flags.learnAll(asked, ['pier'])
  expect([flags.has('pier'), flags.has('lake')]).toEqual([undefined, undefined])
})

test('a second tap waits for the first; a refused one changes nothing', async () => {
  let sent = 0
  const refused = flags.change('lake', async () => {
    sent++
    throw new Error('操作失败，请重试')
  })
  // Returns before it sends, as `lake` is still in `changing`.
  void flags.change('lake', async () => Boolean(++sent))
  await expect(refused).rejects.toThrow('操作失败')
  expect([sent, flags.has('lake'), flags.isChanging('lake')]).toEqual([1, undefined, false])
})

test('the second tap of a double tap takes nothing back', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(1000)
  const turn = () => flags.change('lake', async () => !flags.has('lake'))
  await turn()
  // 200 ms after the first tap this one is ignored and leaves `tapped` at 1000, so the tap at 2000
  // counts as 1000 ms later and goes out.
  clock.mockReturnValue(1200)
  await turn()
  expect(flags.has('lake')).toBe(true)
  clock.mockReturnValue(2000)
  await turn()
  expect(flags.has('lake')).toBe(false)
  clock.mockRestore()
})
