import type { BrowserContext, Page } from 'playwright-core'

const center = [118.0794, 24.4518]
const zoom = 13

/** The engine says when all tiles are drawn; in the app the cover has to be gone as well. */
const isComplete = () => {
  const cover = [...document.querySelectorAll('[role=status]')].find(
    each => each.textContent === '正在加载地图...',
  )
  const covered = cover !== undefined && getComputedStyle(cover).visibility !== 'hidden'
  const drawn = performance.getEntriesByName('map-complete').length > 0
  return drawn && !covered && performance.now()
}

/** Milliseconds from opening the address to the first complete map picture. */
export async function timeToMap(context: BrowserContext, address: string, opened?: (page: Page) => void) {
  const page = await context.newPage()
  opened?.(page)
  await page.goto(address, { waitUntil: 'commit' })
  const time = await page.waitForFunction(isComplete, undefined, { polling: 'raf', timeout: 60_000 })
  const milliseconds = (await time.jsonValue()) as number
  await page.close()
  return milliseconds
}

/** The tiles that the app's first picture asked for, as the style of a page that shows nothing else. */
export async function bareAddress(context: BrowserContext, address: string) {
  const templates = new Set<string>()
  await timeToMap(context, address, page =>
    page.on('request', request => {
      const template = request.url().replace(/\/\d+\/\d+\/\d+(?=\.)/, '/{z}/{x}/{y}')
      if (template.includes('{z}')) templates.add(template)
    }),
  )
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
