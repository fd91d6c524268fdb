import { expect, test, vi } from 'vitest'
import { readyPage } from '../navigation/page'
import { pageStack } from '../navigation/stack'
import { refreshAfterAbsence } from './absence'

test('the next morning the shown page is brought up to date, after a short call it is not', () => {
  vi.useFakeTimers()
  const screen = Object.assign(new EventTarget(), { hidden: false })
  vi.stubGlobal('document', screen)
  // Hides the app for the given minutes and shows it again; the clock runs on equally long
  // afterwards.
  const away = (minutes: number) => {
    for (const hidden of [true, false]) {
      screen.hidden = hidden
      screen.dispatchEvent(new Event('visibilitychange'))
      vi.advanceTimersByTime(minutes * 60_000)
    }
  }
  const refreshed = vi.fn()
  void pageStack.open(readyPage(() => null) as never, {})
  pageStack.top?.life.onShownAgain(refreshed)
  refreshAfterAbsence()

  // 3 minutes are below the limit of 10, 480 are above it.
  away(3)
  expect(refreshed).not.toHaveBeenCalled()
  away(480)
  expect(refreshed).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})
