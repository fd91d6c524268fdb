import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, rmSync } from 'node:fs'
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

/** Drawn tiles on the disk; those of an older drawing are thrown away at the start. */
export class TileCache {
  private readonly folder?: string

  constructor(dataFolder?: string) {
    if (!dataFolder) return
    const all = join(dataFolder, 'tiles')
    const edition = digestOf(new URL('.', import.meta.url), new URL('../world/', import.meta.url))
    this.folder = join(all, edition)
    for (const other of listing(all)) {
      if (other !== edition) rmSync(join(all, other), { recursive: true, force: true })
    }
  }

  async read(name: string): Promise<Buffer | undefined> {
    return this.folder ? readFile(join(this.folder, name)).catch(whenMissing) : undefined
  }

  async write(name: string, picture: Buffer) {
    if (!this.folder) return
    const path = join(this.folder, name)
    await mkdir(dirname(path), { recursive: true })
    // In two steps, so that nobody reads half a picture.
    const draft = `${path}.${process.pid}`
    await writeFile(draft, picture)
    await rename(draft, path)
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

/** Of all that the drawing is made from: its code and the world's data. */
function digestOf(...folders: URL[]): string {
  const hash = createHash('sha256')
  for (const folder of folders) {
    const files = readdirSync(fileURLToPath(folder), { recursive: true, withFileTypes: true })
    for (const file of files.filter(entry => entry.isFile()))
      hash.update(readFileSync(join(file.parentPath, file.name)))
  }
  return hash.digest('hex').slice(0, 16)
}
