import { listOf, type Reader, record, text } from '../common/values'
import { type Preference, preference } from './preferences'

/** The accounts that signed in on this phone first and last; missing before the first sign-in. */
const owners = preference('record_owners', record({ first: text, last: text }))

/** Makes the records on this phone those of this account, until another signs in. */
export function handRecordsTo(userId: string) {
  const { first = userId, last } = owners.get() ?? {}
  if (last !== userId) void owners.set({ first, last: userId })
}

/**
 * A list of the user's own records. It belongs to the account that last signed in here, also after a logout;
 * what was made before any sign-in goes to the first account.
 */
export class RecordStore<T> {
  private readonly lists = new Map<string, Preference<T[]>>()

  constructor(
    private readonly key: string,
    private readonly reader: Reader<T>,
  ) {}

  get items(): readonly T[] {
    return this.list.get()
  }

  /** Each change sees what the one before it left. Gives whether the phone has kept it. */
  change(edit: (items: readonly T[]) => T[]): Promise<boolean> {
    return this.list.set(edit(this.items))
  }

  /** Each account has a key of its own; that of the first is the plain one. */
  private get list(): Preference<T[]> {
    const { first, last } = owners.get() ?? {}
    const key = first === last ? this.key : `${this.key}@${last}`
    const list = this.lists.get(key) ?? preference<T[]>(key, listOf(this.reader), [])
    this.lists.set(key, list)
    return list
  }
}
