import { type DBSchema, type IDBPDatabase, openDB } from 'idb'

interface Schema extends DBSchema {
  entries: { key: [kind: string, id: string]; value: unknown }
}

let opened: Promise<IDBPDatabase<Schema>> | undefined

function database() {
  opened ??= openDB<Schema>('ostrelle', 1, {
    upgrade: fresh => void fresh.createObjectStore('entries'),
    terminated: () => {
      opened = undefined
    },
  }).catch(error => {
    opened = undefined
    throw error
  })
  return opened
}

/** What is too large for the preferences: tide days, track points, photos. Each kind has ids of its own. */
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
