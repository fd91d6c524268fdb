import type { BrowserContext, Page } from 'playwright-core'

/** The engine says when all is drawn; in the app, opening picture and cover have to be gone as well. */
const isComplete = () => {
  if (document.querySelector('svg[aria-label=Ostrelle]')) return false
  const cover = [...document.querySelectorAll('[role=status]')].find(
    each => each.textContent === '正在加载地图...',
  )
  const covered = cover !== undefined && getComputedStyle(cover).visibility !== 'hidden'
  return performance.getEntriesByName('map-complete').length > 0 && !covered && performance.now()
}

export interface Opening {
  /** Milliseconds from opening the address to the first complete map picture. */
  time: number
}

export async function openMap(context: BrowserContext, address: string, use?: (page: Page) => Promise<void>) {
  const page = await context.newPage()
  await page.goto(address, { waitUntil: 'commit' })
  const complete = await page.waitForFunction(isComplete, undefined, { polling: 'raf', timeout: 90_000 })
  const opening: Opening = { time: (await complete.jsonValue()) as number }
  await use?.(page)
  await page.close()
  return opening
}

const center = [118.0794, 24.4518]
const zoom = 13

/** The app asks for no tile that it has kept. */
async function forgetTiles(context: BrowserContext, address: string) {
  const page = await context.newPage()
  await page.goto(`${address}/bare/bare.html`)
  await page.evaluate(async () => {
    const tiles = (await caches.keys()).filter(name => name.endsWith('map-tiles'))
    await Promise.all(tiles.map(name => caches.delete(name)))
  })
  await page.close()
}

/** A page that draws the tiles of the app's first picture, and nothing else. */
export async function bareAddress(context: BrowserContext, address: string): Promise<string> {
  await forgetTiles(context, address)
  const templates = new Set<string>()
  context.on('request', request => {
    const template = request.url().replace(/\/\d+\/\d+\/\d+(?=\.)/, '/{z}/{x}/{y}')
    if (template.includes('{z}')) templates.add(template)
  })
  await openMap(context, address)
  context.removeAllListeners('request')
  const tiles = [...templates].map((template, index) => [`tiles-${index}`, template] as const)
  const sources = tiles.map(([id, template]) => [
    id,
    { type: 'raster', tiles: [template], tileSize: 256, minzoom: 3, maxzoom: 18 },
  ])
  const style = {
    version: 8,
    sources: Object.fromEntries(sources),
    layers: tiles.map(([id]) => ({ id, type: 'raster', source: id })),
  }
  return `${address}/bare/bare.html#${encodeURIComponent(JSON.stringify({ style, center, zoom }))}`
}
