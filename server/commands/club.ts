/** `npm run club -- COMMAND`: what the operator decides about people and their words, also while the server runs. */

import { endWithReason } from '../SetupError'
import { openStores } from '../stores'
import { existingDatabase } from './existingDatabase'
import { runClubCommand } from './runClubCommand'

try {
  const database = existingDatabase()
  const stores = openStores(database, Date.now)
  console.log(runClubCommand(database, stores, process.argv.slice(2)))
  stores.pictures.close()
  database.close()
} catch (error) {
  endWithReason(error)
}
