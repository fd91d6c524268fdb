import { statSync } from 'node:fs'
import { buildApp } from '../app'
import { damageOf, laterData, openExisting } from '../database'
import { SetupError } from '../SetupError'

/** Before it takes the place of anything. Gives how many members it has. A damaged one may be all that is left. */
export async function checkBackup(file: string, evenDamaged = false): Promise<number> {
  if (!statSync(file, { throwIfNoEntry: false })?.isFile()) throw new SetupError(`There is no file ${file}.`)
  const members = membersIn(file)
  const damage = evenDamaged ? undefined : damageOf(file)
  if (damage)
    throw new SetupError(
      `${file} is damaged (${damage}). Take another backup or, if there is none: npm run restore -- ${file} damaged`,
    )
  if (!members) throw new SetupError(`${file} holds no members: it is no whole backup of a server.`)
  if (await isLater(file)) throw laterData(file)
  return members
}

/** An empty file or one of another program would be taken for a new beginning. */
function membersIn(file: string): number {
  const backup = openExisting(file)
  try {
    const [row] = backup.prepare('SELECT count(*) AS members FROM users').all() as { members: number }[]
    return row!.members
  } catch {
    return 0
  } finally {
    backup.close()
  }
}

/** Whether a version after this one has written it. */
async function isLater(file: string): Promise<boolean> {
  // A new server knows all steps of its version.
  const { app, database } = await buildApp()
  let isIt = false
  database.besides('backup', file, () => {
    isIt = database.has(
      `SELECT 1 FROM main.table_versions AS here JOIN backup.table_versions AS there USING (name)
        WHERE there.version > here.version`,
    )
  })
  await app.close()
  return isIt
}
