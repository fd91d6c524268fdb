/*
 * Checks that the fishing index, opened from the toolbox, waits for a login and respects its
 * outcome. The real tool and page stack run, while the login and the usage log are mocked.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { fishingIndex } from '../../fish/commands'
import { fishingIndexPage } from '../../fish/pages'
import { requireSignIn } from '../../navigation/requireSignIn'
import { pageStack } from '../../navigation/stack'
import { reportRetentionEvent } from '../../net/usageLog'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { openTool } from './tools'

// An empty module, so no dialog code is loaded.
vi.mock('../../common/popups/dialogs', () => ({}))
vi.mock('../../net/usageLog')
vi.mock('../../navigation/requireSignIn')

// The page stack is shared by the whole module, so a page left open would show up in the next
// test.
afterEach(() => {
  vi.resetAllMocks()
  pageStack.pages = []
})

/** What a guest gets who taps "钓鱼指数"; `login` is what happens on the login page. */
async function tapFishingIndex(login: (life: PageLife) => boolean) {
  await openPreferences(memoryStorage())
  const life = new PageLife()
  vi.mocked(requireSignIn).mockImplementation(async () => login(life))
  void openTool(fishingIndex, { life, place: { position: gcj02(24.4, 118.1), address: '环岛路' } })
  // The tool is not awaited above. A timer fires only after the pending promise steps, so the tool
  // has got past the mocked login by then.
  await new Promise(resolve => setTimeout(resolve))
  return pageStack.top
}

test('a guest gets the fishing index only after a login', async () => {
  expect(await tapFishingIndex(() => false)).toBeUndefined()
  // Has to stand before the further taps, whose reports would be added to the same list. The first
  // entry comes from `openTool`, the second from the tool itself.
  expect(vi.mocked(reportRetentionEvent).mock.calls).toEqual([
    ['toolbox_click_fishingIndex', '工具箱点击:钓鱼指数'],
    ['toolbox_require_login_fishingIndex', '工具箱功能需登录:钓鱼指数'],
  ])

  // The login succeeds, but the page that asked for it has ended: nothing may open any more.
  const leftMeanwhile = (life: PageLife) => {
    life.end()
    return true
  }
  expect(await tapFishingIndex(leftMeanwhile)).toBeUndefined()

  const shown = await tapFishingIndex(() => true)
  expect(shown?.handle).toBe(fishingIndexPage)
  expect(shown?.props).toMatchObject({ place: { position: gcj02(24.4, 118.1) } })
})
