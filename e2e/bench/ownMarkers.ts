/*
 * Fills the app's storage with markers of the user's own, then times how one of them answers a
 * tap. `keepMarkers` has to run first and in the same browser context, because `tapMarker` opens
 * the app anew and relies on finding a marker in the middle of the map. The printed figures are
 * medians over the rounds.
 */
import type { BrowserContext } from 'playwright-core'
import { keepRows } from '../keptRows'
import { at } from './manyPlaces'
import { median } from './map'
import { watchThread } from './threadWork'

/** Where the phone is, and so the middle of the map. */
const here = { lon: 118.0745, lat: 24.4545 }

function marker(index: number) {
  // Marker 0 lies where the phone is, so a tap near the middle of the screen meets it whatever the
  // count.
  const { lon, lat } = index === 0 ? here : at(index)
  return {
    id: `m${index}`,
    title: `标记${index}`,
    centroidLat: lat,
    centroidLon: lon,
    style: { icon: ['camp', 'danger', 'fishing_sea', 'tag3'][index % 4] },
  }
}

/** Puts so many markers where the app looks for them at its next start. */
export async function keepMarkers(context: BrowserContext, address: string, count: number) {
  const page = await context.newPage()
  // Storage belongs to the origin, so this page can write what the app will read, while no app
  // runs that could write as well.
  await page.goto(`${address}/bare/bare.html`)
  const markers = Array.from({ length: count }, (_, index) => marker(index))
  await keepRows(
    page,
    markers.map((record, place) => [['', 'mapObjectsV1', record.id], { place, record }]),
  )
  await page.close()
}

/** Prints how long a tapped marker's sheet takes to come. */
export async function tapMarker(context: BrowserContext, address: string) {
  const page = await context.newPage()
  const worked = await watchThread(page)
  await page.goto(address)
  await page.waitForFunction(() => performance.getEntriesByName('map-complete').length > 0)
  await page.waitForTimeout(3000)
  const times: number[] = []
  const work: number[] = []
  const sheet = page.getByRole('button', { name: '编辑' })
  for (let round = 0; round < 7; round++) {
    const [start, before] = [performance.now(), await worked()]
    await page.mouse.click(187, 320)
    await sheet.waitFor()
    times.push(performance.now() - start)
    // The work goes on after the sheet has come, so it is counted until this wait is over; the
    // time was taken before it.
    await page.waitForTimeout(1500)
    work.push((await worked()) - before)
    await page.mouse.click(187, 60)
    // The next round taps the same marker, which the mask would cover as long as it shows.
    await page.locator('.adm-mask').waitFor({ state: 'hidden' })
    await page.waitForTimeout(500)
  }
  await page.close()
  console.log(
    `A tap on an own marker: its sheet comes after ${Math.round(median(times))} ms, all with ${Math.round(median(work))} ms of work`,
  )
}
