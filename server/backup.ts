/** `npm run backup -- FILE`: copies the database of the data folder, also while the server runs. */
import { resolve } from 'node:path'
import { existingDatabase } from './existingDatabase'
import { endWithReason, SetupError } from './SetupError'

function backUp(name?: string) {
  if (!name) throw new SetupError('Say where the backup shall lie: npm run backup -- FILE')
  // npm runs this in the project's folder, wherever it was called.
  const file = resolve(process.env.INIT_CWD ?? '.', name)
  const database = existingDatabase()
  database.backUp(file)
  database.close()
  console.log(`The backup lies in ${file}`)
}

try {
  backUp(process.argv[2])
} catch (error) {
  endWithReason(error)
}
