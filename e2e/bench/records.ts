/*
 * Drives the records page from outside, once with 100 records and once with 10,000, and prints the
 * medians of what it measured there. For each count one page fills the storage and is closed, and
 * a second one measures, so that the records are read from storage and not left over in memory.
 */
import type { BrowserContext } from 'playwright-core'
import { median } from './map'

interface Measured {
  reading: number
  hold: number
  seen: number[]
  stored: number[]
}
declare const fill: (count: number) => Promise<void>
declare const measure: (count: number) => Promise<Measured>

/** Prints what a change of one of the user's records costs among few and among many. */
export async function recordChanges(context: BrowserContext, address: string) {
  const open = async () => {
    const page = await context.newPage()
    await page.goto(`${address}/bare/records.html`)
    // The page sets its functions only after its preferences are open, which can be later than its
    // load.
    await page.waitForFunction('globalThis.measure')
    return page
  }
  for (const count of [100, 10_000]) {
    const before = await open()
    await before.evaluate(size => fill(size), count)
    await before.close()
    const page = await open()
    const { reading, hold, seen, stored } = await page.evaluate(size => measure(size), count)
    await page.close()
    console.log(
      `A change among ${count.toLocaleString('en')} records: seen after ${median(seen).toFixed(2)} ms, stored after ${median(stored).toFixed(1)} ms; reading them takes ${Math.round(reading)} ms and holds the page up for ${hold.toFixed(1)} ms at most`,
    )
  }
}
