import { fileURLToPath } from 'node:url'
import { hourMs } from '../../src/base/chinaTime'
import { baseMapsOf, expandTileUrls, pickDefaultBaseMap } from '../../src/shared/mapSource'
import type { ServerParts } from '../api'

const library = fileURLToPath(new URL('.', import.meta.resolve('maplibre-gl')))

/** As a base map, though without a credit. */
const drawnGround = { tiles: ['/tiles/satellite/{z}/{x}/{y}.jpg'], tileSize: 256, zoomMax: 9 }

/** What the page in `web/cloud-map/` is made of, beside its own files. */
export function cloudMapRoutes({ app, pictures, nature, now, realMaps = [] }: ServerParts) {
  app.get('/cloud-map/ground.json', () => {
    const map = pickDefaultBaseMap(baseMapsOf(realMaps))
    // Beside real weather, made-up clouds would be taken for real ones.
    return { ...(map ? { ...map, tiles: expandTileUrls(map) } : drawnGround), hasClouds: nature.isMadeUp }
  })

  app.get<{ Params: { hour: string } }>('/cloud-map/hours/:hour.webp', async (request, reply) => {
    const hour = Number(request.params.hour)
    const fromNow = hour - Math.floor(now() / hourMs)
    // Only what the page offers, so that nobody keeps the server drawing.
    const isOffered = nature.isMadeUp && Number.isInteger(hour) && Math.abs(fromNow) <= 48
    if (!isOffered) return reply.status(404).send()
    const picture = await pictures.make(`clouds ${hour}`, ['clouds', new Date(hour * hourMs)])
    return reply.type('image/webp').header('cache-control', 'public, max-age=86400').send(picture)
  })

  for (const file of ['maplibre-gl.mjs', 'maplibre-gl-worker.mjs', 'maplibre-gl.css']) {
    app.get(`/cloud-map/${file}`, (_, reply) => reply.sendFile(file, library))
  }
}
