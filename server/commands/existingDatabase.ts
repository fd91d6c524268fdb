import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { Database, databaseFile } from '../database'
import { SetupError } from '../SetupError'
import { readSettings } from '../settings'

/** For commands beside the server: a folder with another name must not become a new one. */
export function existingDatabase(): Database {
  const dataFolder = resolve(readSettings(process.env).dataFolder)
  if (existsSync(databaseFile(dataFolder))) return new Database(dataFolder, { asItIs: true })
  throw new SetupError(`There is no database in ${dataFolder}. Name the data folder with the setting DATA.`)
}
