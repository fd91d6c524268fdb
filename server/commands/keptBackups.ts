import { readdirSync, rmSync, statSync } from 'node:fs'
import { basename, dirname, join } from 'node:path'
import { inChina } from '../../src/base/chinaTime'
import { freeBytesOf } from '../freeBytes'
import { SetupError } from '../SetupError'

/** A week of days. */
const mostKept = 7

/** "2027-01-02-04-30-00", as clocks in China show it. */
export const timeInName = (time: Date) => inChina(time).toISOString().slice(0, 19).replace(/[T:]/g, '-')

/** "ostrelle-5c1f-2027-01-02-04-30-00.db". Whatever else lies in the folder stays there, as do copies of another world. */
export const nameFor = (time: Date, world: string) => `ostrelle-${world}-${timeInName(time)}.db`

const worldOf = (name: string) => /^ostrelle-[\da-f]+-(?=\d{4}(-\d\d){5}\.db)/.exec(name)?.[0]

/** Of the world of the newest. */
const filesIn = (folder: string, newest: string, ending: '.db' | '.unfinished') =>
  readdirSync(folder).filter(name => worldOf(name) === worldOf(newest) && name.endsWith(ending))

/** The oldest first. Those that are dated after the newest come from a clock that was ahead: nobody knows their age. */
function backupsIn(folder: string, newest: string): string[] {
  const names = filesIn(folder, newest, '.db').sort()
  return [...names.filter(name => name > newest), ...names.filter(name => name <= newest)]
}

const remove = (folder: string, names: string[]) => {
  for (const name of names) rmSync(join(folder, name))
}

/** Bytes that stay free beside the data, as photos need them, too. */
const keptFree = 2e9

/** The oldest make room for a new one that takes so many bytes. None goes in vain, and the newest stays until that is whole. */
export function makeRoomFor(file: string, bytes: number, freeBytes = freeBytesOf) {
  const folder = dirname(file)
  // Somebody has ended the command, or the power.
  remove(folder, filesIn(folder, basename(file), '.unfinished'))
  let room = freeBytes(folder)
  // Some shares tell of no room at all, and take whatever comes.
  if (room === 0) return
  const old = backupsIn(folder, basename(file)).slice(0, -1)
  const going = old.filter(name => {
    if (room > bytes) return false
    room += statSync(join(folder, name)).size
    return true
  })
  if (room > bytes) remove(folder, going)
  else throw new SetupError(`${folder} has no room for a backup, which takes ${Math.ceil(bytes / 1e6)} MB.`)
}

/** When the newest one is whole. On the disk of the data fewer stay. */
export function removeOlder(newest: string, dataFolder: string, freeBytes = freeBytesOf) {
  const folder = dirname(newest)
  const all = backupsIn(folder, basename(newest))
  remove(folder, all.slice(0, -mostKept))
  if (statSync(folder).dev !== statSync(dataFolder).dev) return
  for (const name of all.slice(-mostKept, -1)) if (freeBytes(folder) < keptFree) remove(folder, [name])
}
