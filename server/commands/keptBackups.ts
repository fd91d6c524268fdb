import { readdirSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { inChina } from '../../src/base/chinaTime'
import { freeBytesOf } from '../freeBytes'

/** A week of days. */
const mostKept = 7

/** "ostrelle-2027-01-02-04-30-00.db". Whatever else lies in the folder stays there. */
export const nameFor = (time: Date) =>
  `ostrelle-${inChina(time).toISOString().slice(0, 19).replace(/[T:]/g, '-')}.db`

const backupsIn = (folder: string) =>
  readdirSync(folder)
    .filter(name => /^ostrelle-\d{4}(-\d\d){5}\.db$/.test(name))
    .sort()

const remove = (folder: string, names: string[]) => {
  for (const name of names) rmSync(join(folder, name))
}

/** The oldest make room for a new one that takes so many bytes, but the newest stays until that is whole. */
export function makeRoomIn(folder: string, bytes: number, freeBytes = freeBytesOf) {
  for (const name of backupsIn(folder).slice(0, -1)) {
    if (freeBytes(folder) > bytes) return
    remove(folder, [name])
  }
}

export const removeOldIn = (folder: string) => remove(folder, backupsIn(folder).slice(0, -mostKept))
