import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, rmSync } from 'node:fs'
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** Drawn tiles on the disk; those of an older drawing are thrown away at the start. */
export class TileCache {
  private readonly folder?: string
  private readonly underWay = new Map<string, Promise<Buffer>>()

  constructor(dataFolder?: string) {
    if (!dataFolder) return
    const all = join(dataFolder, 'tiles')
    const edition = digestOf('.', '../world/geography', '../world/places')
    this.folder = join(all, edition)
    for (const other of listing(all)) {
      if (other !== edition) rmSync(join(all, other), { recursive: true, force: true })
    }
  }

  /** From the disk or newly drawn, once for all who ask at the same time. */
  get(name: string, draw: () => Promise<Buffer>): Promise<Buffer> {
    const known = this.underWay.get(name)
    if (known) return known
    const tile = this.readOrDraw(name, draw).finally(() => this.underWay.delete(name))
    this.underWay.set(name, tile)
    return tile
  }

  private async readOrDraw(name: string, draw: () => Promise<Buffer>): Promise<Buffer> {
    if (!this.folder) return draw()
    const path = join(this.folder, name)
    const known = await readFile(path).catch(whenMissing)
    if (known) return known
    const drawn = await draw()
    // On a full disk the map is slower, not gone.
    await write(path, drawn).catch(error => console.warn(`A map tile was not kept: ${error.message}`))
    return drawn
  }
}

async function write(path: string, picture: Buffer) {
  await mkdir(dirname(path), { recursive: true })
  // In two steps, so that nobody reads half a picture.
  const draft = `${path}.${process.pid}`
  try {
    await writeFile(draft, picture)
    await rename(draft, path)
  } catch (error) {
    await rm(draft, { force: true })
    throw error
  }
}

function whenMissing(error: NodeJS.ErrnoException): undefined {
  if (error.code !== 'ENOENT') throw error
}

function listing(folder: string): string[] {
  try {
    return readdirSync(folder)
  } catch (error) {
    return whenMissing(error as NodeJS.ErrnoException) ?? []
  }
}

/** Of the drawing's code and the parts of the world that it shows. */
function digestOf(...folders: string[]): string {
  const hash = createHash('sha256')
  for (const folder of folders) {
    const path = fileURLToPath(new URL(folder, import.meta.url))
    const files = readdirSync(path, { recursive: true, withFileTypes: true }).filter(entry => entry.isFile())
    for (const file of files) hash.update(readFileSync(join(file.parentPath, file.name)))
  }
  return hash.digest('hex').slice(0, 16)
}
