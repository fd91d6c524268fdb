import { convertCoordinates } from '../../base/coordinates'
import { clamp } from '../../base/numbers'
import type { MapSource } from '../../shared/mapSource'
import type { MapRenderer } from '../MapRenderer'
import { tileUrlOf } from '../tileUrls'
import { askAhead } from './keptTiles'

/** Asks for the tiles of a map's first view, while its engine is still on its way. */
export function askForTiles(
  { camera, system, content }: MapRenderer,
  { clientWidth, clientHeight }: Element,
) {
  const { lat, lng } = convertCoordinates(camera.center, system)
  const { base, roads } = content.tiles()
  const northward = Math.log(Math.tan(((45 + lat / 2) * Math.PI) / 180)) / Math.PI
  const middle = { x: (lng + 180) / 360, y: (1 - northward) / 2 }
  const askFor = (source: MapSource) => {
    const level = Math.round(camera.zoom + Math.log2(512 / source.tileSize))
    const z = clamp(level, source.zoomMin, source.zoomMax)
    /** Pixels of a tile on the screen. */
    const side = 512 * 2 ** (camera.zoom - z)
    const column = middle.x * 2 ** z
    const row = middle.y * 2 ** z
    const [across, down] = [clientWidth / side / 2, clientHeight / side / 2]
    for (let y = Math.floor(row - down); y < row + down; y++)
      for (let x = Math.floor(column - across); x < column + across; x++)
        askAhead(z, tileUrlOf(source, { x, y, z }))
  }
  for (const source of [base, roads]) if (source) askFor(source)
}
