import { convertCoordinates } from '../../base/coordinates'
import { clamp } from '../../base/numbers'
import { hasAppFiles } from '../../platform/appFiles'
import type { MapSource } from '../../shared/mapSource'
import { engineIsThere } from '../loadEngine'
import type { MapRenderer } from '../MapRenderer'
import { tileUrlOf } from '../tileUrls'
import { askAhead } from './keptTiles'

/** On a first visit tiles and engine share the line, and without the engine no tile can be seen. */
const besideEngine = 2

/** Asks for the tiles of a map's first view, while its engine is still on its way. Then that asks for the others. */
export function askForTiles(
  { camera, system, content }: MapRenderer,
  { clientWidth, clientHeight }: Element,
) {
  const { lat, lng } = convertCoordinates(camera.center, system)
  const { base, roads } = content.tiles()
  const northward = Math.log(Math.tan(((45 + lat / 2) * Math.PI) / 180)) / Math.PI
  const middle = { x: (lng + 180) / 360, y: (1 - northward) / 2 }
  const tiles: Parameters<typeof askAhead>[] = []
  const add = (source: MapSource) => {
    const level = Math.round(camera.zoom + Math.log2(512 / source.tileSize))
    const z = clamp(level, source.zoomMin, source.zoomMax)
    /** Pixels of a tile on the screen. */
    const side = 512 * 2 ** (camera.zoom - z)
    const column = middle.x * 2 ** z
    const row = middle.y * 2 ** z
    const [across, down] = [clientWidth / side / 2, clientHeight / side / 2]
    for (let y = Math.floor(row - down); y < row + down; y++)
      for (let x = Math.floor(column - across); x < column + across; x++)
        tiles.push([z, tileUrlOf(source, { x, y, z })])
  }
  for (const source of [base, roads]) if (source) add(source)
  const askInTurn = async () => {
    while (tiles.length > 0 && !engineIsThere()) await askAhead(...tiles.shift()!)
  }
  for (let turns = hasAppFiles() ? tiles.length : besideEngine; turns > 0; turns--) void askInTurn()
}
