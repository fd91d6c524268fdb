import type { Browser } from 'playwright-core'
import { phoneOptions } from '../phones'
import { median } from './map'
import { openPhone } from './openPhone'

/** Bytes a second, and milliseconds of each way to the server: a harbour at the weekend. */
const thinNetwork = { offline: false, latency: 300, downloadThroughput: 50_000, uploadThroughput: 20_000 }

interface FirstMap {
  /** Seconds from the agreement to the first complete map. */
  time: number
  /** That have come by then since the address was opened. */
  kilobytes: number
}

async function firstMap(browser: Browser, address: string): Promise<FirstMap> {
  const context = await browser.newContext(phoneOptions())
  const phone = await openPhone(context, address)
  const network = await context.newCDPSession(phone.page)
  let bytes = 0
  network.on('Network.loadingFinished', ({ encodedDataLength }) => {
    bytes += encodedDataLength
  })
  await network.send('Network.enable')
  await network.send('Network.emulateNetworkConditions', thinNetwork)
  await phone.open()
  await phone.see('同意并继续')
  // He reads a little.
  await phone.page.waitForTimeout(3000)
  const agreed = performance.now()
  await phone.tap('同意并继续')
  await phone.mapDrawn()
  const measured = { time: (performance.now() - agreed) / 1000, kilobytes: bytes / 1000 }
  await context.close()
  return measured
}

/** Prints how soon somebody who has never opened the app sees the map, on a thin network. */
export async function newcomers(browser: Browser, addresses: Record<string, string>, rounds: number) {
  const measured = Object.entries(addresses).map(([name, address]) => ({
    name,
    address,
    maps: [] as FirstMap[],
  }))
  for (let round = 0; round < rounds; round++) {
    for (const { address, maps } of measured) maps.push(await firstMap(browser, address))
  }
  for (const { name, maps } of measured) {
    const [time, kilobytes] = [median(maps.map(each => each.time)), median(maps.map(each => each.kilobytes))]
    console.log(
      `${name}: at 50 kB/s the first map comes ${time.toFixed(1)} s after the agreement, with ${Math.round(kilobytes)} kB`,
    )
  }
}
