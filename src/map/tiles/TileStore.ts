import { dayMs } from '../../base/chinaTime'

/** Keys in an address that only allow access. They change from day to day, while the tile stays the same. */
const passes = /([?&])(?:(?:expireTime|token|sign|signature|auth_key|key|tk)=[^&]*&?)+/gi
const keyOf = (address: string) => address.replace(passes, '$1')
const keptAt = 'kept-at'
const ageOf = (tile: Response) => Date.now() - Number(tile.headers.get(keptAt))

/** Milliseconds. To list thousands of tiles takes a while, for which the first map shall not wait. */
const later = 10_000

interface KeptTile {
  data: ArrayBuffer
  /** So old that the server may have a newer one. */
  old: boolean
}

/** Tiles on the phone, up to so many; the earliest go first. Without the browser's cache it holds nothing. */
export class TileStore {
  /** Opened before the first tile is asked for. Pages that came without encryption have no cache. */
  private opened: Promise<Cache | undefined>
  private added = 0
  private seemsDamaged = false

  constructor(
    private readonly name: string,
    private readonly most: number,
  ) {
    this.opened = this.open()
  }

  private open = async () => globalThis.caches?.open(this.name).catch(() => undefined)

  /** What can't be read isn't kept. */
  async get(address: string): Promise<KeptTile | undefined> {
    const kept = await this.find(keyOf(address))
    const data = await kept?.arrayBuffer().catch(() => undefined)
    return kept && data && { data, old: ageOf(kept) > dayMs }
  }

  private async find(key: string): Promise<Response | undefined> {
    const { opened } = this
    try {
      return await (await opened)?.match(key)
    } catch {
      // When Safari has ended its network process, only a cache that is opened anew can be read.
      if (this.opened === opened) this.opened = this.open()
      const cache = await this.opened
      return cache?.match(key).catch(() => {
        this.seemsDamaged = true
        return undefined
      })
    }
  }

  async put(address: string, data: ArrayBuffer) {
    if (this.seemsDamaged) this.replaceDamaged()
    const cache = await this.opened
    const headers = { [keptAt]: String(Date.now()) }
    await cache?.put(keyOf(address), new Response(data, { headers }))
    if (cache && this.added++ % (this.most / 10) === 0) this.makeRoomLater(cache)
  }

  /** Makes room on a full phone, unless even the earliest tiles may be of a trip that is still to come. */
  async forgetEarliest(): Promise<boolean> {
    const cache = await this.opened
    const earliest = ((await cache?.keys()) ?? []).slice(0, this.most / 50)
    const last = await cache?.match(earliest.at(-1)?.url ?? '')
    if (!last || ageOf(last) < 14 * dayMs) return false
    await Promise.all(earliest.map(tile => cache!.delete(tile)))
    return true
  }

  /** Forgets all tiles of a source, by its address with marks such as `{x}`. */
  async forget(tileUrl: string) {
    const cache = await this.opened
    const { href } = new URL(keyOf(tileUrl).replace(/\{\w+\}/g, 'mark'))
    const belongs = new RegExp(`^${href.replace(/\W/g, '\\$&').replaceAll('mark', '\\w+')}$`)
    const kept = (await cache?.keys()) ?? []
    await Promise.all(kept.filter(({ url }) => belongs.test(url)).map(tile => cache!.delete(tile)))
  }

  /** Tiles come from the server again by now. After a sudden power-off a cache can stay unreadable for good. */
  private replaceDamaged() {
    this.seemsDamaged = false
    this.opened = this.open().then(async cache => {
      const isReadable = await cache?.match('/').then(
        () => true,
        () => false,
      )
      if (isReadable) return cache
      await caches.delete(this.name).catch(() => false)
      return this.open()
    })
  }

  private makeRoomLater(cache: Cache) {
    // Another run tries again.
    setTimeout(() => this.makeRoom(cache).catch(() => {}), later)
  }

  private async makeRoom(cache: Cache) {
    const kept = await cache.keys()
    const tooMany = kept.slice(0, Math.max(0, kept.length - this.most))
    await Promise.all(tooMany.map(tile => cache.delete(tile)))
  }
}
