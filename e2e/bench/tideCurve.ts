import type { Page } from 'playwright-core'

const moves = 60

/**
 * Runs a finger over the curve of a tide station's page, and gives how long the app worked for each move, in
 * milliseconds of its own thread: other programs on the machine don't count.
 */
export async function tideCurveWork(page: Page): Promise<number[]> {
  const curve = page.getByRole('img', { name: '潮高曲线' })
  const box = (await curve.boundingBox())!
  const browser = await page.context().newCDPSession(page)
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async () => {
    const { metrics } = await browser.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', share = 0) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: box.x + share * box.width, y: box.y + box.height / 2 }],
    })

  const times: number[] = []
  await touch('touchStart', 0.05)
  for (let i = 0; i < moves; i++) {
    const before = await worked()
    await touch('touchMove', 0.1 + (0.7 * (i % 20)) / 20)
    await page.evaluate(() => new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn))))
    times.push((await worked()) - before)
  }
  await touch('touchEnd')
  return times
}
