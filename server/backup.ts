/** `npm run backup -- FILE`: copies the database of the data folder, also while the server runs. */
import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import { Database, databaseFile } from './database'
import { endWithReason, SetupError } from './SetupError'
import { readSettings } from './settings'

function backUp(name?: string) {
  if (!name) throw new SetupError('Say where the backup shall lie: npm run backup -- FILE')
  const { dataFolder } = readSettings(process.env)
  if (!existsSync(databaseFile(dataFolder)))
    throw new SetupError(
      `There is nothing to back up in ${dataFolder}. Name the data folder with the setting DATA.`,
    )
  // npm runs this in the project's folder, wherever it was called.
  const file = resolve(process.env.INIT_CWD ?? '.', name)
  const database = new Database(dataFolder)
  database.backUp(file)
  database.close()
  console.log(`The backup lies in ${file}`)
}

try {
  backUp(process.argv[2])
} catch (error) {
  endWithReason(error)
}
