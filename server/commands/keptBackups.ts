import { readdirSync, rmSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { inChina } from '../../src/base/chinaTime'
import { freeBytesOf } from '../freeBytes'

/** A week of days. */
const mostKept = 7

/** "2027-01-02-04-30-00", as clocks in China show it. */
export const timeInName = (time: Date) => inChina(time).toISOString().slice(0, 19).replace(/[T:]/g, '-')

/** "ostrelle-2027-01-02-04-30-00.db". Whatever else lies in the folder stays there. */
export const nameFor = (time: Date) => `ostrelle-${timeInName(time)}.db`

/** The oldest first. Those that are dated after the newest come from a clock that was ahead: nobody knows their age. */
function backupsIn(folder: string, newest: string): string[] {
  const names = readdirSync(folder)
    .filter(name => /^ostrelle-\d{4}(-\d\d){5}\.db$/.test(name))
    .sort()
  return [...names.filter(name => name > newest), ...names.filter(name => name <= newest)]
}

const remove = (folder: string, names: string[]) => {
  for (const name of names) rmSync(join(folder, name))
}

/** The oldest make room for a new one that takes so many bytes, but the newest stays until that is whole. */
export function makeRoomFor(file: string, bytes: number, freeBytes = freeBytesOf) {
  const folder = dirname(file)
  for (const name of backupsIn(folder, basename(file)).slice(0, -1)) {
    if (freeBytes(folder) > bytes) return
    remove(folder, [name])
  }
}

export function removeOlder(newest: string) {
  const folder = dirname(newest)
  remove(folder, backupsIn(folder, basename(newest)).slice(0, -mostKept))
}
