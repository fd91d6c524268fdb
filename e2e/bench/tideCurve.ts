import type { BrowserContext, Page } from 'playwright-core'
import { waitForRest, watchThread } from './threadWork'

const places = 20
const rounds = 6

/** Opens a station's tides as a user does, and runs a finger over them. */
export async function tideCurve(context: BrowserContext, address: string): Promise<number[]> {
  const page = await context.newPage()
  await page.goto(address)
  await page.getByRole('button', { name: '搜索' }).click()
  await page.getByRole('textbox').last().fill('厦门')
  await page.getByText('潮汐观测站', { exact: true }).click()
  await page.getByText('每日潮汐极值').waitFor()
  const times = await tideCurveWork(page)
  await page.close()
  return times
}

/**
 * Milliseconds that the page's own thread works for a move to each of some places on the curve. Each place is
 * visited several times and the least counts: the rest is the machine's other business.
 */
async function tideCurveWork(page: Page): Promise<number[]> {
  const curve = page.getByRole('img', { name: '潮高曲线' })
  const box = (await curve.boundingBox())!
  const browser = await page.context().newCDPSession(page)
  const worked = await watchThread(page)
  await waitForRest(page, worked)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', share = 0) =>
    browser.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: box.x + share * box.width, y: box.y + box.height / 2 }],
    })

  const least: number[] = Array(places).fill(Number.POSITIVE_INFINITY)
  await touch('touchStart', 0.05)
  for (let i = 0; i < places * rounds; i++) {
    const place = i % places
    const before = await worked()
    await touch('touchMove', 0.1 + (0.7 * place) / places)
    await page.evaluate(() => new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn))))
    least[place] = Math.min(least[place]!, (await worked()) - before)
  }
  await touch('touchEnd')
  return least
}
