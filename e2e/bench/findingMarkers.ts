/*
 * Times two things that get slower with many own markers: opening the folders and searching for
 * one marker. The context must already hold the 10,000 markers, named by number. Every act is
 * repeated and reported by its median, both as time on the clock and as work of the page's thread.
 * The page waits for its first complete map and a pause, so that the start itself is not counted.
 */
import type { BrowserContext } from 'playwright-core'
import { median } from './map'
import { watchThread } from './threadWork'

/**
 * Must stay at ten or below, since the search types the round as a single digit key.
 */
const rounds = 7

/** Prints how soon the folders open among many own markers, and how soon the map's search finds one of them. */
export async function findingMarkers(context: BrowserContext, address: string) {
  const page = await context.newPage()
  const worked = await watchThread(page)
  await page.goto(address)
  await page.waitForFunction(() => performance.getEntriesByName('map-complete').length > 0)
  await page.waitForTimeout(3000)
  const measure = async (act: () => Promise<unknown>, seen: string) => {
    const [start, before] = [performance.now(), await worked()]
    await act()
    await page.getByText(seen, { exact: true }).first().waitFor()
    // The frame callback runs before the drawing and the timeout after it, so the time includes
    // putting the result on the screen.
    await page.evaluate(() => new Promise(drawn => requestAnimationFrame(() => setTimeout(drawn))))
    return { time: performance.now() - start, work: (await worked()) - before }
  }
  const print = (what: string, measured: { time: number; work: number }[]) => {
    const [time, work] = [median(measured.map(each => each.time)), median(measured.map(each => each.work))]
    console.log(`${what} ${Math.round(time)} ms, with ${work.toFixed(1)} ms of work`)
  }

  const openings = []
  for (let round = 0; round < rounds; round++) {
    openings.push(await measure(() => page.getByRole('button', { name: '文件夹' }).click(), '标记0'))
    await page.waitForTimeout(1000)
    await page.getByRole('button', { name: '返回' }).click()
    await page.waitForTimeout(1000)
  }
  print('The folders with 10,000 own markers open in', openings)

  // Without a network the result can come only from what the phone itself holds.
  await context.setOffline(true)
  await page.getByRole('button', { name: '搜索' }).click()
  const field = page.getByRole('textbox').last()
  await field.fill('标')
  const letters = []
  for (let round = 0; round < rounds; round++) {
    // Puts the field back before each round, and the pause lets that search finish. Then one key
    // is timed: round 3 completes 标记5003, which must appear exactly so.
    await field.fill('标记500')
    await page.waitForTimeout(1000)
    letters.push(await measure(() => field.press(String(round)), `标记500${round}`))
  }
  print('The search finds one of them, without a network, in', letters)
  // Later measurements use the same context and need the network again.
  await context.setOffline(false)
  await page.close()
}
