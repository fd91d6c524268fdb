import type { Page } from 'playwright-core'

/**
 * Gives a watch for how long the page's own thread has worked, in milliseconds. Other programs on the machine
 * don't count, so this stays comparable where the clock does not.
 */
export async function watchThread(page: Page): Promise<() => Promise<number>> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () => {
    const { metrics } = await browser.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
}

/** Waits until a page has nothing of its own left to do, such as fetching maps for later. */
export async function waitForRest(page: Page, worked: () => Promise<number>) {
  for (let last = Number.NEGATIVE_INFINITY; ; ) {
    const now = await worked()
    if (now - last < 20) return
    last = now
    await page.waitForTimeout(1000)
  }
}
