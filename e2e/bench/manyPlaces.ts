import type { BrowserContext } from 'playwright-core'

const success = (data: unknown) => ({ json: { code: 100, msg: '', data } })
/** The same numbers in every run, spread evenly over some 100 km around 厦门. */
const spread = (index: number, step: number) => ((index * step) % 1) - 0.5
const at = (index: number) => ({
  lon: 118.08 + spread(index, 0.618034),
  lat: 24.45 + spread(index, 0.754878),
})

const place = (index: number) => ({
  id: String(index),
  name: `钓点${index}`,
  ...at(index),
  free: true,
  num: index % 7,
})

function water(index: number) {
  const { lon, lat } = at(index + 7)
  const corners = Array.from({ length: 41 }, (_, corner) => {
    const angle = (corner / 40) * 2 * Math.PI
    const radius = 0.004 * (1 + 0.3 * Math.sin(5 * angle))
    return [lon + radius * Math.cos(angle), lat + radius * Math.sin(angle)]
  })
  return {
    type: 'Feature',
    properties: { id: index, water_id: `w${index}`, name: `水库${index}`, center_lat: lat, center_lon: lon },
    geometry: { type: 'Polygon', coordinates: [corners] },
  }
}

/** Answers every region with so many places and waters, whatever the sample world holds. */
export async function crowd(context: BrowserContext, places: number, waters: number) {
  const types = [8, 9, 12, 17]
  const groups = types.map((type, group) => ({
    type,
    geoData: Array.from({ length: places / types.length }, (_, index) => place(index * types.length + group)),
  }))
  const areas = {
    type: 'FeatureCollection',
    features: Array.from({ length: waters }, (_, index) => water(index)),
  }
  const none = { type: 'FeatureCollection', features: [] }
  await context.unrouteAll()
  await context.route('**/fisherMap/newMapData*', route => route.fulfill(success(groups)))
  await context.route('**/waterAreas/queryBox*', route =>
    route.fulfill(success(route.request().url().includes('geomClass=area') ? areas : none)),
  )
}
