/*
 * Tests how the main screen's model switches tabs, handles back and clears the pages above it.
 * Usage events are gathered in a list instead of being sent, and leaving the app is a mock, so
 * both can be checked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { homeMap } from '../../map/homeMap'
import { PageHandle } from '../../navigation/page'
import { pageStack, push } from '../../navigation/stack'
import { leaveApp } from '../../platform/backKey'
import { MainModel } from './MainModel'

/**
 * Hoisted, as `vi.mock` is moved above the imports and its factory uses this list.
 */
const events = vi.hoisted(() => [] as string[])
vi.mock('../../net/usageLog', () => ({
  reportRetentionEvent: (_: string, title: string) => events.push(title),
}))
vi.mock('../../platform/backKey', () => ({ leaveApp: vi.fn() }))

beforeEach(() => {
  // Emptied in place, because the mock keeps pushing to this same array.
  events.length = 0
  vi.mocked(leaveApp).mockClear()
})

test('back leads to the map; there a second press within two seconds leaves', () => {
  const main = new MainModel(new PageLife(), async () => true)
  main.selectTab('weather', 'tab_click')
  main.back(0)
  expect(main.currentTab).toBe('map')
  expect(events.at(-1)).toBe('tab=map|source=back')

  main.back(10_000)
  expect(popups.toast?.text).toBe('再次右滑退出 App')
  // 200 ms after the last press is too soon to leave. 13,000 comes 2,800 ms later, too late, and
  // counts as a first press; 14,900 follows it by 1,900 ms and leaves.
  main.back(10_200)
  main.back(13_000)
  expect(leaveApp).not.toHaveBeenCalled()
  main.back(14_900)
  expect(leaveApp).toHaveBeenCalledOnce()
})

test('the fish tab opens only for a signed-in user', async () => {
  let signedIn = false
  const main = new MainModel(new PageLife(), async () => signedIn)
  await main.tapTab('fish')
  expect(main.currentTab).toBe('map')
  signedIn = true
  await main.tapTab('fish')
  // The tab is open already, so this tap adds no second event.
  await main.tapTab('fish')
  expect(main.currentTab).toBe('fish')
  expect(events.filter(title => title.includes('fish'))).toEqual(['tab=fish|source=tab_click'])
})

test('whoever wants something on the map gets there from any page', async () => {
  const handle = new PageHandle(async () => () => null)
  pageStack.setRoutes({
    guard: path => path,
    resolve: name => ({ name, handle: handle as never, props: {} }),
  })
  pageStack.replaceAll('/main')
  // Needs the life of the page on the stack, since `closeAbove` finds the main screen by it.
  const main = new MainModel(pageStack.top!.life, async () => true)
  main.selectTab('mine', 'tab_click')
  const closed = Promise.all([push(handle), push(handle)])
  homeMap.go(() => {})
  await closed
  expect([main.currentTab, pageStack.path, pageStack.canGoBack]).toEqual(['map', '/main', false])
  expect(events.at(-1)).toBe('tab=map|source=tab_click')
})
