import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { databaseFile } from '../database'
import { SetupError } from '../SetupError'
import { freePath } from './freePath'
import { readUpdates } from './madeByUpdates'

/** A new version has none of the data that lie inside another one. */
export function dataInVersion(data: string, home: string): SetupError {
  const place = freePath(join(home, 'data'))
  return new SetupError(
    `The data lie in ${data}, inside one version, and another one does not have them. Stop the server, move them by "mv ${data} ${place}", and write DATA=${place} into ${home}/ostrelle.env, on a line of its own.`,
  )
}

/** Instead of an empty world, after an update by a version that didn't look where the data lie. */
export function refuseToLeaveData(dataFolder: string) {
  const home = fileURLToPath(new URL('../../..', import.meta.url))
  const { former } = readUpdates(home)
  const left = resolve(home, former?.version ?? '', dataFolder)
  if (former && left !== resolve(dataFolder) && existsSync(databaseFile(left)))
    throw dataInVersion(left, resolve(home))
}
