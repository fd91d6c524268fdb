/** `npm run club -- DEED WHAT`: what whoever runs the server decides about its members and their words. */
import '../settingsFile'
import { existsSync } from 'node:fs'
import { Database, databaseFile } from '../database'
import { DrawingOffice } from '../drawing/DrawingOffice'
import { endWithReason, SetupError } from '../SetupError'
import { readSettings } from '../settings'
import { openStores } from '../stores'
import { deedsOf } from './deeds'

const usage = `npm run club -- find 文字            members, comments and reviews, each with its number
npm run club -- admin 10001          may delete catches of others and silence people
npm run club -- staff 10001          gets all tickets and corrections as messages, and answers tickets
npm run club -- member 10001         is neither any more
npm run club -- free 10001           may write and publish again
npm run club -- delete-member 10001  with all that he has left
npm run club -- delete-comment 7     with its answers
npm run club -- delete-review 7`

try {
  const [, , deed = '', ...what] = process.argv
  if (what.length === 0) throw new SetupError(usage)
  const { dataFolder } = readSettings(process.env)
  if (!existsSync(databaseFile(dataFolder)))
    throw new SetupError(`There are no members in ${dataFolder}. Name the data folder with the setting DATA.`)
  const database = new Database(dataFolder)
  const deeds = deedsOf(database, openStores(database, new DrawingOffice(), Date.now))
  const act = Object.hasOwn(deeds, deed) ? deeds[deed as keyof typeof deeds] : undefined
  if (!act) throw new SetupError(usage)
  console.log(act(what.join(' ')))
  database.close()
} catch (error) {
  endWithReason(error)
}
