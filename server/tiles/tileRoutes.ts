import type { ServerParts } from '../api'
import type { TileOrder } from './drawTile'

/** Earlier pictures of every place, and how many years of building they lack. */
const history = [
  { date: '2012-10-05', yearsAgo: 14 },
  { date: '2017-11-12', yearsAgo: 9 },
  { date: '2022-01-20', yearsAgo: 5 },
]

/** The end of a kind in the address of a tile, by the system that the tile is drawn in. */
const systems = { gcj02: '', wgs84: '-wgs84' } as const
const historyKind = (date: string, system: keyof typeof systems) =>
  `satellite-${date.slice(0, 4)}${systems[system]}`

/** Ends the kinds whose tiles lie under the app's own names, which only users see. */
export const underAppEnding = '-under-app'

const kinds = new Map<string, Pick<TileOrder, 'kind' | 'system' | 'yearsAgo' | 'underApp'>>()
for (const system of ['gcj02', 'wgs84'] as const) {
  for (const kind of ['satellite', 'standard', 'roads'] as const) {
    kinds.set(`${kind}${systems[system]}`, { kind, system })
    if (kind !== 'satellite') {
      kinds.set(`${kind}${systems[system]}${underAppEnding}`, { kind, system, underApp: true })
    }
  }
  for (const { date, yearsAgo } of history) {
    kinds.set(historyKind(date, system), { kind: 'satellite', system, yearsAgo })
  }
}

// Only the cloud map shows them.
kinds.set('coasts', { kind: 'coasts', system: 'gcj02' })

export const zooms = { min: 3, max: 18 }

/** Map tiles of the sample world, 256 pixels wide in the app and drawn twice as fine. */
export function tileRoutes({ app, office, realMaps }: ServerParts) {
  /**
   * The same for every place that can be asked for; in the system of the base map that they will cover. A real map has
   * no drawn past.
   */
  app.get<{ Querystring: { coordinateType?: string } }>('/tiles/history', ({ query }) => {
    if (realMaps) return []
    const system = query.coordinateType === 'wgs84' ? 'wgs84' : 'gcj02'
    return history.map(({ date }, i) => ({
      id: i + 1,
      date,
      tileUrl: `/tiles/${historyKind(date, system)}/{z}/{x}/{y}.jpg`,
    }))
  })

  app.get<{ Params: TileAddress }>('/tiles/:kind/:z/:x/:file', async (request, reply) => {
    const order = orderOf(request.params)
    if (!order) return reply.status(404).send()
    return reply
      .type('image/webp')
      .header('cache-control', 'public, max-age=86400')
      .send(await office.draw(['tile', order], () => !request.socket.destroyed))
  })
}

type TileAddress = Record<'kind' | 'z' | 'x' | 'file', string>

/** Nothing for a tile that doesn't exist. */
function orderOf({ kind, z, x, file }: TileAddress): TileOrder | undefined {
  const [, y] = /^(\d{1,6})\.(?:png|jpg)$/.exec(file) ?? []
  const shown = kinds.get(kind)
  if (!shown || !/^\d{1,2}$/.test(z) || !/^\d{1,6}$/.test(x) || !y) return undefined
  const [zoom, column, row] = [Number(z), Number(x), Number(y)]
  if (zoom < zooms.min || zoom > zooms.max || Math.max(column, row) >= 2 ** zoom) return undefined
  return { ...shown, z: zoom, x: column, y: row }
}
