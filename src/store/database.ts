import { type DBSchema, type IDBPDatabase, type OpenDBCallbacks, openDB } from 'idb'
import { logError } from '../platform/log'
import { renewDatabaseAccess } from './newDatabaseAccess'
import { arePreferencesKept } from './preferences'
import { recordState } from './recordState'

interface Schema extends DBSchema {
  entries: { key: [kind: string, id: string]; value: unknown }
  records: { key: RowKey; value: unknown }
}

/** Account, list, and what tells the rows of a list apart. */
type RowKey = (string | number)[]

let opened: Promise<IDBPDatabase<Schema>> | undefined

export function database(): Promise<IDBPDatabase<Schema>> {
  opened ??= open().catch(error => {
    forget()
    throw error
  })
  return opened
}

type Rows = () => Iterable<readonly [RowKey, row: unknown]>
/** By their accounts. */
const inMemory = new Map<string, Rows[]>()

/** Names records that are in memory. They are stored again when the database was cleared while the app runs. */
export const areInMemory = (owner: string, rows: Rows) =>
  void inMemory.set(owner, [...(inMemory.get(owner) ?? []), rows])

export const forgetInMemory = (owner: string) => void inMemory.delete(owner)

const name = 'ostrelle'
/**
 * Earlier builds go on with a newer database, so a later version may only add to it. It is raised only once the new
 * build's own files are those of the next start; until then, a start without a network gets the build before.
 */
const version = 1

const whileOpen: OpenDBCallbacks<Schema> = {
  blocking: () => void giveWay(),
  terminated: () => void openAgain(),
}

const open = () =>
  openDB<Schema>(name, version, {
    ...whileOpen,
    upgrade(fresh, from, _, transaction) {
      transaction.done.catch(toldByOpening)
      if (from > 0) return
      fresh.createObjectStore('entries')
      fresh.createObjectStore('records')
      const records = transaction.objectStore('records')
      const known = [...inMemory.values()].flat().flatMap(rows => [...rows()])
      // Without room for all of them the database is not created, so that the next try stores them all.
      for (const [key, row] of known) records.put(row, key).catch(toldByOpening)
      if (known.length === 0 && recordState.get()) void recordState.set('lost')
    },
  }).catch(error => {
    // A newer build has been here. Without a version, a new phone would get one that can't be brought up to date.
    if (error?.name !== 'VersionError') throw error
    return openDB<Schema>(name, undefined, whileOpen)
  })

const toldByOpening = () => undefined

function forget() {
  opened = undefined
}

/**
 * On a full phone, the browser may clear the database while the app runs. When the preferences are gone, too, the user
 * has cleared the app's data himself, and nothing is stored again.
 */
async function openAgain(nextPause = 1000) {
  const opening = arePreferencesKept().then(areKept => {
    if (!areKept) inMemory.clear()
    return open().catch(() => {
      renewDatabaseAccess()
      return open()
    })
  })
  opened = opening
  try {
    await opening
  } catch (error) {
    if (opened === opening) forget()
    logError('手机空间不足，记录尚未存回', error)
    setTimeout(openAgain, nextPause, Math.min(nextPause * 2, 60_000))
  }
}

/** Lets go of the database, so that another window can change or remove it. */
async function giveWay() {
  const closing = opened
  forget()
  ;(await closing)?.close()
}

let persistent = false

/** Asks the browser not to delete what the user has made, even when the phone is nearly full. */
export async function keepForGood() {
  if (persistent) return
  persistent = true
  if (!recordState.get()) void recordState.set('kept')
  try {
    const storage = globalThis.navigator?.storage
    if (storage?.persist && !(await storage.persisted())) await storage.persist()
  } catch (error) {
    logError('申请持久存储失败', error)
  }
}

/** For what can be fetched again and is too large for the preferences, such as the last answers. Each kind has its own ids. */
export class LargeStore<T> {
  constructor(private readonly kind: string) {}

  async get(id: string): Promise<T | undefined> {
    return (await database()).get('entries', [this.kind, id]) as Promise<T | undefined>
  }

  async set(id: string, value: T): Promise<void> {
    await (await database()).put('entries', value, [this.kind, id])
  }

  async remove(id: string): Promise<void> {
    await (await database()).delete('entries', [this.kind, id])
  }

  async removeAll(isGone: (id: string) => boolean): Promise<void> {
    const keys = await (await database()).getAllKeys(
      'entries',
      IDBKeyRange.bound([this.kind], [this.kind, []]),
    )
    await Promise.all(keys.filter(([, id]) => isGone(id)).map(([, id]) => this.remove(id)))
  }
}
