import { copyFileSync, existsSync, renameSync, rmSync, statSync } from 'node:fs'
import { basename } from 'node:path'
import Libsql from 'libsql'
import { databaseFile, isBusy, replacedFile } from '../database'
import { SetupError } from '../SetupError'

/** Puts a backup in the place of what the data folder holds, while no server runs. */
export function putBack(file: string, dataFolder: string, userId = process.getuid?.()) {
  const members = membersIn(file)
  if (!existsSync(dataFolder))
    throw new SetupError(
      `There is no folder ${dataFolder}. Name the data folder with the setting DATA, or make it first.`,
    )
  const owner = statSync(dataFolder).uid
  // The server could not write to what belongs to another user, above all to root.
  if (userId !== undefined && owner !== userId)
    throw new SetupError(
      `${dataFolder} belongs to another user. Run this as its owner: sudo -u '#${owner}' npm run restore -- ${file}`,
    )
  const place = databaseFile(dataFolder)
  const replaced = replacedFile(dataFolder)
  // Whoever takes another backup before the server has started keeps the data that the first one has replaced.
  const isCopy = existsSync(place) && endWriting(place)
  const draft = `${place}.unfinished`
  try {
    copyFileSync(file, draft)
  } catch (error) {
    rmSync(draft, { force: true })
    throw new SetupError(`The backup cannot be copied: ${(error as Error).message}.`)
  }
  for (const ending of ['-wal', '-shm']) rmSync(place + ending, { force: true })
  if (existsSync(place) && !(isCopy && existsSync(replaced))) renameSync(place, replaced)
  renameSync(draft, place)
  return { members, replaced: existsSync(replaced) ? replaced : undefined }
}

/** For the operator. */
export function tellReplaced(file?: string) {
  if (file) console.log(`What was there before lies in ${file}, until you delete it.`)
}

/** An empty file or one of another program would be taken for a new beginning. */
function membersIn(file: string): number {
  if (!existsSync(file)) throw new SetupError(`There is no file ${file}.`)
  try {
    const backup = new Libsql(file)
    const [row] = backup.prepare('SELECT count(*) AS members FROM users').all() as { members: number }[]
    backup.close()
    if (row!.members > 0) return row!.members
  } catch {
    // Nothing that a server has written.
  }
  throw new SetupError(`${basename(file)} holds no members: it is no whole backup of a server.`)
}

/**
 * Takes in what lies beside the file, which goes only when nobody else has it open. Gives whether it is a backup that no
 * server has used since it was put back.
 */
function endWriting(place: string): boolean {
  const database = new Libsql(place)
  try {
    database.exec('PRAGMA journal_mode = DELETE')
    const [row] = database.prepare('PRAGMA user_version').all() as { user_version: number }[]
    return row?.user_version === 1
  } catch (error) {
    if (isBusy(error)) throw new SetupError('The server still runs. Stop it first: systemctl stop ostrelle')
    // A broken database is what the backup is for.
    return false
  } finally {
    database.close()
  }
}
