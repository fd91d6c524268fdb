import { chmodSync, copyFileSync, existsSync, renameSync, rmSync, statSync } from 'node:fs'
import { databaseFile, isBusy, markCopy, openExisting, replacedFile } from '../database'
import { SetupError } from '../SetupError'
import { freePath } from './freePath'
import { timeInName } from './keptBackups'

/** Puts a backup in the place of what the data folder holds, while no server runs. Gives where that lies then. */
export function putBack(file: string, dataFolder: string, userId = process.getuid?.()): string | undefined {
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
  const isThere = existsSync(place)
  if (isThere) endWriting(place)
  const draft = `${place}.unfinished`
  try {
    copyFileSync(file, draft)
    chmodSync(draft, 0o600)
    markCopy(draft)
  } catch (error) {
    rmSync(draft, { force: true })
    throw new SetupError(`The backup cannot be copied: ${(error as Error).message}.`)
  }
  const replaced = freePath(replacedFile(dataFolder, timeInName(new Date())))
  // What a broken one has written last may still lie beside it, and can be read only together with it.
  for (const ending of ['', '-wal', '-shm'])
    if (existsSync(place + ending)) renameSync(place + ending, replaced + ending)
  renameSync(draft, place)
  return isThere ? replaced : undefined
}

/** Takes in what lies beside the file, which goes only when nobody else has it open. */
function endWriting(place: string) {
  const database = openExisting(place)
  try {
    database.exec('PRAGMA journal_mode = DELETE')
  } catch (error) {
    if (isBusy(error)) throw new SetupError('The server still runs. Stop it first: systemctl stop ostrelle')
    // A broken database is what the backup is for.
  } finally {
    database.close()
  }
}
