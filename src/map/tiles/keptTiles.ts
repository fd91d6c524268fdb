import { imageFormat } from '../../base/imageFormat'
import { readStoredSources } from '../storedMaps'
import { formerAddresses } from './formerMaps'
import { RoomForTiles } from './RoomForTiles'
import { TileStore } from './TileStore'
import { tileServers } from './tileServers'

/** Up to this level tiles are few, and each covers a country: they stay for good. */
export const coarsest = 5

const coarseTiles = new TileStore('coarse-map-tiles', 1000)
/** Some five hundred views, so that a trip which was planned at home outlasts the days until it begins. */
const seenTiles = new TileStore('map-tiles', 12_000)

export const roomForTiles = new RoomForTiles([
  async () => (await import('../../store/writeRecords')).letGoOfSpares(),
  () => seenTiles.forgetEarliest(),
])

/** The engine asks for tiles by these addresses, which name the level before the tile's own address. */
export const keptAddress = (address: string) => `kept://{z}/${address}`

/** Answers such a question of the engine. */
export async function tileForEngine({ url }: { url: string }, { signal }: AbortController) {
  const [, level, address = ''] = url.match(/^kept:\/\/(\d+)\/(.*)$/) ?? []
  const asked = askedAhead.get(address)
  askedAhead.delete(address)
  return { data: await (asked ?? keptTile(Number(level), address, signal)) }
}

/** Tiles that are on their way for an engine which is on its way, too. */
const askedAhead = new Map<string, Promise<ArrayBuffer>>()

export function askAhead(level: number, address: string) {
  const tile = keptTile(level, address)
  askedAhead.set(address, tile)
  // The engine learns of a failure when it asks.
  return tile.catch(() => undefined)
}

/**
 * For a source that its user has changed: what was kept of it may say no more than that a key was wrong. New passes for
 * the system's own maps change nothing, or a phone at sea would lose them.
 */
export async function startAnew(tileUrl: string) {
  await Promise.all([coarseTiles, seenTiles].map(store => store.forget(tileUrl)))
  tileServers.at(tileUrl).found()
}

/** From the phone at once, else from the server. */
export async function keptTile(level: number, address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
  const store = level <= coarsest ? coarseTiles : seenTiles
  const kept = await store.get(address)
  if (!kept || !imageFormat(kept.data))
    return download(store, address, signal).catch(async error => {
      const former = signal?.aborted ? undefined : await formerTile(store, address)
      return former ?? Promise.reject(error)
    })
  if (kept.old) download(store, address).catch(() => {})
  return kept.data
}

async function formerTile(store: TileStore, address: string): Promise<ArrayBuffer | undefined> {
  for (const former of formerAddresses(address, readStoredSources())) {
    const kept = await store.get(former)
    if (kept && imageFormat(kept.data)) return kept.data
  }
  return undefined
}

async function download(store: TileStore, address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
  const tile = await tileServers.at(address).get(address, signal)
  // A full phone shows the tile all the same.
  void roomForTiles.keep(() => store.put(address, tile))
  return tile
}
