import { fileURLToPath } from 'node:url'
import { hourMs } from '../../src/common/chinaTime'
import type { ServerParts } from '../api'
import { cloudPicture } from '../world/sky/cloudPicture'

const library = fileURLToPath(new URL('.', import.meta.resolve('maplibre-gl')))

/** What the page in `web/cloud-map/` is made of, beside its own files. */
export function cloudMapRoutes({ app, now }: ServerParts) {
  const pictures = new Map<number, Buffer>()

  app.get<{ Params: { hour: string } }>('/cloud-map/hours/:hour.png', (request, reply) => {
    const hour = Number(request.params.hour)
    const fromNow = hour - Math.floor(now() / hourMs)
    // Only what the page offers, so that nobody keeps the server drawing.
    if (!Number.isInteger(hour) || Math.abs(fromNow) > 48) return reply.status(404).send()
    const picture = pictures.get(hour) ?? cloudPicture(new Date(hour * hourMs))
    pictures.set(hour, picture)
    const oldest = Math.min(...pictures.keys())
    if (pictures.size > 100) pictures.delete(oldest)
    return reply.type('image/png').header('cache-control', 'public, max-age=86400').send(picture)
  })

  for (const file of ['maplibre-gl.mjs', 'maplibre-gl-worker.mjs', 'maplibre-gl.css']) {
    app.get(`/cloud-map/${file}`, (_, reply) => reply.sendFile(file, library))
  }
}
