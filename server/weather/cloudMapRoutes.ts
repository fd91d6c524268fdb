import { fileURLToPath } from 'node:url'
import { hourMs } from '../../src/base/chinaTime'
import type { ServerParts } from '../api'
import { askingBy } from '../door/asking'

const library = fileURLToPath(new URL('.', import.meta.resolve('maplibre-gl')))

/** What the page in `web/cloud-map/` is made of, beside its own files. */
export function cloudMapRoutes({ app, pictures, now }: ServerParts) {
  app.get<{ Params: { hour: string } }>('/cloud-map/hours/:hour.webp', async (request, reply) => {
    const hour = Number(request.params.hour)
    const fromNow = hour - Math.floor(now() / hourMs)
    // Only what the page offers, so that nobody keeps the server drawing.
    if (!Number.isInteger(hour) || Math.abs(fromNow) > 48) return reply.status(404).send()
    const picture = await pictures.make(
      `clouds ${hour}`,
      ['clouds', new Date(hour * hourMs)],
      askingBy(request),
    )
    return reply.type('image/webp').header('cache-control', 'public, max-age=86400').send(picture)
  })

  for (const file of ['maplibre-gl.mjs', 'maplibre-gl-worker.mjs', 'maplibre-gl.css']) {
    app.get(`/cloud-map/${file}`, (_, reply) => reply.sendFile(file, library))
  }
}
