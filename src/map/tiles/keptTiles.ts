import { TileStore } from './TileStore'
import { tileNetwork } from './tileNetwork'

/** Up to this level tiles are few, and each covers a country: they stay for good. */
export const coarsest = 5

const coarseTiles = new TileStore('coarse-map-tiles', 1000)
const seenTiles = new TileStore('map-tiles', 4000)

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
  tile.catch(() => undefined)
}

/** From the phone at once, else from the server. */
export async function keptTile(level: number, address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
  const store = level <= coarsest ? coarseTiles : seenTiles
  const kept = await store.get(address)
  if (!kept) return download(store, address, signal)
  if (kept.old) download(store, address).catch(() => {})
  return kept.data
}

async function download(store: TileStore, address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
  /** The server's refusal; 0 when it could not be reached. */
  let status = 0
  try {
    // Browsers send few requests at a time, and a page that the user opens must not wait for forty tiles.
    const answer = await fetch(address, { signal, priority: 'low' })
    if (!answer.ok) status = answer.status
    else {
      const data = await answer.arrayBuffer()
      tileNetwork.worked()
      // A full phone shows the tile all the same.
      store.put(address, data).catch(() => {})
      return data
    }
  } catch (error) {
    if (signal?.aborted) throw error
  }
  const mayStillCome = status === 0 || status === 429 || status >= 500
  if (mayStillCome) tileNetwork.failed(address, status > 0)
  else tileNetwork.refused(address)
  // By this number the engine knows to look for a coarser tile of the same place.
  throw Object.assign(new Error(`No tile at ${address}`), { status: 404 })
}
