/** `npm run backup -- FILE or FOLDER`: copies the database of the data folder, also while the server runs. */
import '../settingsFile'
import { existsSync, statSync } from 'node:fs'
import { resolve } from 'node:path'
import { databaseFile } from '../database'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { existingDatabase } from './existingDatabase'
import { makeRoomFor, nameFor, removeOlder } from './keptBackups'

function backUp(name?: string) {
  if (!name) throw new SetupError('Say where the backup shall lie: npm run backup -- FILE or FOLDER')
  const { dataFolder } = readSettings(process.env)
  const database = existingDatabase()
  // npm runs this in the project's folder, wherever it was called.
  const target = resolve(process.env.INIT_CWD ?? '.', name)
  const isFolder = existsSync(target) && statSync(target).isDirectory()
  const file = isFolder ? resolve(target, nameFor(new Date())) : target
  if (isFolder) makeRoomFor(file, statSync(databaseFile(dataFolder)).size)
  database.backUp(file)
  database.close()
  if (isFolder) removeOlder(file)
  console.log(`The backup lies in ${file}`)
}

try {
  backUp(process.argv[2])
} catch (error) {
  endWithReason(error)
}
