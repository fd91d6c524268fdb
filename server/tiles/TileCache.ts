import { readdirSync, statSync } from 'node:fs'
import { mkdir, readFile, rename, rm, utimes, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { digestOfFiles } from '../digestOfFiles'
import { OnceForAll } from '../drawing/OnceForAll'
import { freeBytesOf } from '../freeBytes'

/** Some ten thousand tiles: a few towns at all zooms. */
const usualLimit = 600_000_000

/** The drawing's code, and the parts of the world that it shows. */
const sources = ['.', '../world/geography', '../world/places/placeRows.ts', '../world/tides'].map(path =>
  fileURLToPath(new URL(path, import.meta.url)),
)

/** Bytes of the disk that stay free of tiles, for what users save. */
const keptFree = 200_000_000
const checkEvery = 10_000

/**
 * Drawn tiles on the disk. Those of an older drawing are thrown away at the start, those that nobody has looked at
 * for longest when there are too many or the disk is nearly full.
 */
export class TileCache {
  private readonly folder?: string
  private readonly onceForAll = new OnceForAll<Buffer>()
  /** Bytes of each tile on the disk, from the one unused for longest to the latest. */
  private readonly sizes = new Map<string, number>()
  private total = 0
  private hasWarned = false
  private check?: ReturnType<typeof setInterval>

  constructor(
    dataFolder?: string,
    private readonly limit = usualLimit,
    private readonly freeBytes = () => freeBytesOf(dataFolder),
  ) {
    if (!dataFolder) return
    const all = join(dataFolder, 'tiles')
    const edition = digestOfFiles(sources)
    this.folder = join(all, edition)
    for (const other of listing(all)) {
      // The server before may still be drawing there: then the next start throws them away.
      if (other !== edition) rm(join(all, other), { recursive: true, force: true }).catch(() => undefined)
    }
    for (const { name, size } of tilesIn(this.folder)) this.count(name, size)
    // Photos fill the disk, too.
    this.check = setInterval(() => void this.shrink(), checkEvery).unref()
  }

  close() {
    clearInterval(this.check)
  }

  /** From the disk or newly drawn. `draw` can ask whether anybody still waits, which each says by `isWaiting`. */
  get(name: string, draw: (isWanted: () => boolean) => Promise<Buffer>, isWaiting?: () => boolean) {
    return this.onceForAll.get(name, isWanted => this.readOrDraw(name, () => draw(isWanted)), isWaiting)
  }

  private async readOrDraw(name: string, draw: () => Promise<Buffer>): Promise<Buffer> {
    if (!this.folder) return draw()
    const path = join(this.folder, name)
    const known = await readFile(path).catch(whenMissing)
    if (known) {
      this.count(name, known.length)
      await noteUse(path).catch(() => undefined)
      return known
    }
    const drawn = await draw()
    try {
      await write(path, drawn)
      this.count(name, drawn.length)
      await this.shrink()
    } catch (error) {
      // On a full disk the map is slower, not gone. Once is enough to say so.
      if (!this.hasWarned) console.warn(`Map tiles are drawn anew each time: ${(error as Error).message}`)
      this.hasWarned = true
    }
    return drawn
  }

  /** As the one used last. */
  private count(name: string, size: number) {
    this.total += size - (this.sizes.get(name) ?? 0)
    this.sizes.delete(name)
    this.sizes.set(name, size)
  }

  private async shrink() {
    let excess = Math.max(this.total - this.limit, keptFree - this.freeBytes())
    for (const [name, size] of this.sizes) {
      if (excess <= 0) return
      excess -= size
      this.sizes.delete(name)
      this.total -= size
      await rm(join(this.folder!, name), { force: true }).catch(() => undefined)
    }
  }
}

/** From the one unused for longest on. */
function tilesIn(folder: string): { name: string; size: number }[] {
  return listing(folder, { recursive: true })
    .flatMap(name => {
      const file = statSync(join(folder, name), { throwIfNoEntry: false })
      return file?.isFile() ? [{ name, size: file.size, usedAt: file.mtimeMs }] : []
    })
    .sort((a, b) => a.usedAt - b.usedAt)
}

/** The next start finds the order in the files' times; those that the disk gives by itself lag behind the clock. */
const noteUse = (path: string) => utimes(path, new Date(), new Date())

async function write(path: string, picture: Buffer) {
  await mkdir(dirname(path), { recursive: true })
  // In two steps, so that nobody reads half a picture.
  const draft = `${path}.${process.pid}`
  try {
    await writeFile(draft, picture)
    await noteUse(draft)
    await rename(draft, path)
  } catch (error) {
    await rm(draft, { force: true })
    throw error
  }
}

function whenMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT') throw error
}

function listing(folder: string, how?: { recursive: true }): string[] {
  try {
    return readdirSync(folder, { ...how, encoding: 'utf8' })
  } catch (error) {
    return whenMissing(error as NodeJS.ErrnoException) ?? []
  }
}
