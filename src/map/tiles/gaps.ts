import { type Map as Engine, MercatorCoordinate, type RasterTileSource } from 'maplibre-gl'
import { tilesInView } from '../engineInsides'

/** Levels by which a tile may be coarser than the one that it stands in for. In a still coarser one islands vanish. */
export const mostCoarser = 3

/** Parts of the view's width and height; no tile is so small that it lies between them. */
const columns = [0, 0.25, 0.5, 0.75, 1]
const rows = [0, 1 / 7, 2 / 7, 3 / 7, 4 / 7, 5 / 7, 6 / 7, 1]

const onWorld = (engine: Engine, x: number, y: number) =>
  MercatorCoordinate.fromLngLat(engine.unproject([x, y]))

/** The level of the tiles that the view asks for. */
function levelOf(engine: Engine, source: string): number {
  const { tileSize, maxzoom } = engine.getSource<RasterTileSource>(source)!
  return Math.min(maxzoom, Math.round(engine.getZoom() + Math.log2(512 / tileSize)))
}

/** Whether coarser tiles stand in for some of this source, so that what they write is blurred and huge. */
export function isBlurred(engine: Engine, source: string): boolean {
  const least = levelOf(engine, source) - 1
  return tilesInView(engine, source).some(({ canonical }) => canonical.z < least)
}

/** Whether some of the view has neither its own tile of the first source nor a finer or little coarser one of any. */
export function hasGaps(engine: Engine, ...sources: [string, ...string[]]): boolean {
  const least = levelOf(engine, sources[0]) - mostCoarser
  const tiles = sources
    .flatMap(source => tilesInView(engine, source))
    .filter(({ canonical }) => canonical.z >= least)
  const { clientWidth, clientHeight } = engine.getContainer()
  const corner = onWorld(engine, 0, 0)
  const right = onWorld(engine, clientWidth, 0)
  const below = onWorld(engine, 0, clientHeight)
  const covered = (x: number, y: number) =>
    tiles.some(({ wrap, canonical }) => {
      const count = 2 ** canonical.z
      return Math.floor((x - wrap) * count) === canonical.x && Math.floor(y * count) === canonical.y
    })
  return columns.some(column =>
    rows.some(row => {
      const x = corner.x + column * (right.x - corner.x) + row * (below.x - corner.x)
      const y = corner.y + column * (right.y - corner.y) + row * (below.y - corner.y)
      return y > 0 && y < 1 && !covered(x, y)
    }),
  )
}
