/** `npm run backup -- FILE or FOLDER`: copies the database of the data folder, also while the server runs. */
import '../settingsFile'
import { statSync } from 'node:fs'
import { resolve } from 'node:path'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { existingDatabase } from './existingDatabase'
import { makeRoomFor, nameFor, removeOlder } from './keptBackups'

function backUp(name?: string) {
  if (!name) throw new SetupError('Say where the backup shall lie: npm run backup -- FILE or FOLDER')
  // npm runs this in the project's folder, wherever it was called.
  const target = resolve(process.env.INIT_CWD ?? '.', name)
  const isFolder = statSync(target, { throwIfNoEntry: false })?.isDirectory()
  if (!isFolder && !target.endsWith('.db'))
    throw new SetupError(
      `There is no folder ${target}. Make it, or mount its disk. A file for a single backup ends in ".db".`,
    )
  const database = existingDatabase()
  const file = isFolder ? resolve(target, nameFor(new Date(), database.world)) : target
  if (isFolder) makeRoomFor(file, database.usedBytes)
  database.backUp(file)
  database.close()
  if (isFolder) removeOlder(file, readSettings(process.env).dataFolder)
  console.log(`The backup lies in ${file}`)
}

try {
  backUp(process.argv[2])
} catch (error) {
  endWithReason(error)
}
