import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import { logError } from '../platform/log'

interface Schema extends DBSchema {
  entries: { key: [kind: string, id: string]; value: unknown }
  records: { key: RowKey; value: unknown }
}

/** Account, list, and what tells the rows of a list apart. */
type RowKey = (string | number)[]

let opened: Promise<IDBPDatabase<Schema>> | undefined

export function database(): Promise<IDBPDatabase<Schema>> {
  opened ??= openDB<Schema>('ostrelle', 2, {
    upgrade(fresh, from) {
      if (from < 1) fresh.createObjectStore('entries')
      if (from < 2) fresh.createObjectStore('records')
    },
    blocking: (_, newVersion) => void giveWay(newVersion),
    terminated: forget,
  }).catch(error => {
    forget()
    throw error
  })
  return opened
}

function forget() {
  opened = undefined
}

/** Lets go of the database, so that another window can change or remove it. */
async function giveWay(newVersion: number | null) {
  const closing = opened
  forget()
  ;(await closing)?.close()
  if (newVersion !== null) reloadUnseen()
}

/** A newer version of the app has changed the database. This window loads it, but not while the user looks. */
function reloadUnseen() {
  if (typeof document === 'undefined') return
  if (document.visibilityState === 'hidden') location.reload()
  else document.addEventListener('visibilitychange', () => location.reload(), { once: true })
}

let persistent = false

/** Asks the browser not to delete what the user has made, even when the phone is nearly full. */
export async function keepForGood() {
  if (persistent) return
  persistent = true
  try {
    const storage = globalThis.navigator?.storage
    if (storage?.persist && !(await storage.persisted())) await storage.persist()
  } catch (error) {
    logError('申请持久存储失败', error)
  }
}

/** For what can be fetched again and is too large for the preferences, such as tide days. Each kind has its own ids. */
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
}
