import { hourMs, minuteMs } from '../../base/chinaTime'
import { GrowingPause } from '../../net/GrowingPause'
import { nextChance } from '../../net/keepTrying'
import { type MapSource, rasterSourceSignature } from '../../shared/mapSource'
import { tileUrlOf } from '../tileUrls'
import { coarsest, keptTile } from './keptTiles'

/** Parts of the whole map, from its western and its northern edge. */
const world = { west: 0, east: 1, north: 0, south: 1 }
const china = { west: 0.7, east: 0.88, north: 0.33, south: 0.46 }

/** The whole world in its coarsest tiles, and China in some finer ones. */
function* coarseTiles({ zoomMin }: MapSource) {
  for (let z = zoomMin; z <= coarsest; z++) {
    const { west, east, north, south } = z < 4 ? world : china
    const count = 2 ** z
    for (let x = Math.floor(west * count); x < east * count; x++) {
      for (let y = Math.floor(north * count); y < south * count; y++) yield { x, y, z }
    }
  }
}

const begun = new Set<string>()

/** After so many rounds, what is missing comes with the next start, or the source doesn't have it. */
const mostRounds = 5

/** Fetches them one after the other while nobody waits, so that no part of this map is ever empty. */
export async function keepCoarseTiles(source: MapSource) {
  const signature = rasterSourceSignature(source)
  if (begun.has(signature)) return
  begun.add(signature)
  const pause = new GrowingPause(minuteMs, hourMs)
  for (let round = 1; round <= mostRounds; round++) {
    if (await fetchAll(source)) return
    await nextChance(pause.next(), new AbortController().signal)
  }
  begun.delete(signature)
}

/** A weak network loses one now and then, which keeps no other from coming. Gives whether all are there. */
async function fetchAll(source: MapSource): Promise<boolean> {
  let areAllThere = true
  for (const tile of coarseTiles(source))
    await keptTile(tile.z, tileUrlOf(source, tile)).catch(() => {
      areAllThere = false
    })
  return areAllThere
}
