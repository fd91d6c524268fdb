import type { Browser } from 'playwright-core'
import { simulatedDay } from '../../src/tracks/recording/simulatedDay.testing'
import type { Phone } from '../phone'
import { phoneOptions } from '../phones'
import { openPhone } from './openPhone'
import { watchThread } from './threadWork'

const walk = [{ minutes: 60, speed: 1.3, bend: 3 }]
/** As far apart as the positions of most phones, in milliseconds. */
const pause = 3000

interface Walker {
  /** Gives so many positions, at this pace by the wall's clock; the phone's goes on by `pause` with each. */
  walk(positions: number, pace: number): Promise<void>
  written: { rows: number; bytes: number }
}

/** Runs in the page: gives it a position sensor that the script moves, and counts what the app stores. */
function carry({ places, pause }: { places: GeolocationCoordinates[]; pause: number }) {
  let ahead = 0
  const now = Date.now
  Date.now = () => now() + ahead
  const followers = new Map<number, PositionCallback>()
  let [coords, ids] = [places.shift()!, 0]
  const tell = (follower: PositionCallback) =>
    follower({ coords, timestamp: Date.now() } as GeolocationPosition)
  const geolocation = {
    getCurrentPosition: (follower: PositionCallback) => setTimeout(tell, 0, follower),
    watchPosition(follower: PositionCallback) {
      setTimeout(tell, 0, follower)
      followers.set(++ids, follower)
      return ids
    },
    clearWatch: (id: number) => followers.delete(id),
  }
  Object.defineProperty(navigator, 'geolocation', { value: geolocation })

  const written = { rows: 0, bytes: 0 }
  const { put } = IDBObjectStore.prototype
  IDBObjectStore.prototype.put = function (row, key) {
    written.rows++
    written.bytes += JSON.stringify(row).length
    return put.call(this, row, key)
  }
  const walk = async (positions: number, pace: number) => {
    for (const place of places.splice(0, positions)) {
      coords = place
      ahead += pause - pace
      for (const follower of followers.values()) tell(follower)
      await new Promise(done => setTimeout(done, pace))
    }
  }
  Object.assign(window, { walker: { walk, written } satisfies Walker })
}

/** Prints what a recorded walk asks of the phone: of its processor, its radio and its storage. */
export async function recordWalks(browser: Browser, addresses: Record<string, string>) {
  for (const [name, address] of Object.entries(addresses)) {
    const context = await browser.newContext(phoneOptions())
    const phone = await openPhone(context, address)
    const { work, requests, rows, bytes } = await recordWalk(phone)
    console.log(
      `${name}: a minute's recording is ${Math.round(work)} ms of work and ${requests} requests, a row that it writes has ${(bytes / rows / 1000).toFixed(1)} kB`,
    )
    await context.close()
  }
}

async function recordWalk(phone: Phone) {
  const { page } = phone
  const places = simulatedDay(walk).fixes.map(({ wgs84: { lat, lng }, ...fix }) => ({
    ...fix,
    latitude: lat,
    longitude: lng,
  }))
  await page.addInitScript(carry, { places: places as unknown as GeolocationCoordinates[], pause })
  await phone.startAnew()
  await phone.mapDrawn()
  await phone.tapTab('工具箱')
  await phone.tap('轨迹记录')
  await phone.tap('开始记录')
  await phone.see('录制中')
  // What the app fetches ahead has come.
  await page.waitForTimeout(15_000)

  const walker = await page.evaluateHandle(() => (window as unknown as { walker: Walker }).walker)
  let requests = 0
  page.on('request', () => requests++)
  const worked = await watchThread(page)
  const before = await worked()
  await walker.evaluate(({ walk }, pace) => walk(60_000 / pace, pace), pause)
  const minute = { work: (await worked()) - before, requests }
  // A busy machine leaves out what comes while it stores the position before.
  await walker.evaluate(({ walk }) => walk(Number.POSITIVE_INFINITY, 80))
  return { ...minute, ...(await walker.evaluate(({ written }) => written)) }
}
