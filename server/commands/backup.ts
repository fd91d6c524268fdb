/** `npm run backup -- FILE or FOLDER`: copies the database of the data folder, also while the server runs. */
import '../settingsFile'
import { existsSync, statSync } from 'node:fs'
import { resolve } from 'node:path'
import { databaseFile } from '../database'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { existingDatabase } from './existingDatabase'
import { makeRoomIn, nameFor, removeOldIn } from './keptBackups'

function backUp(name?: string) {
  if (!name) throw new SetupError('Say where the backup shall lie: npm run backup -- FILE or FOLDER')
  const { dataFolder } = readSettings(process.env)
  const database = existingDatabase()
  // npm runs this in the project's folder, wherever it was called.
  const target = resolve(process.env.INIT_CWD ?? '.', name)
  const folder = existsSync(target) && statSync(target).isDirectory() ? target : undefined
  if (folder) makeRoomIn(folder, statSync(databaseFile(dataFolder)).size)
  const file = folder ? resolve(folder, nameFor(new Date())) : target
  database.backUp(file)
  database.close()
  if (folder) removeOldIn(folder)
  console.log(`The backup lies in ${file}`)
}

try {
  backUp(process.argv[2])
} catch (error) {
  endWithReason(error)
}
