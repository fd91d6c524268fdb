import { listOf, type Reader, text } from '../common/values'
import { moveStoredTexts, type Preference, preference } from './preferences'

/** Who signed in last on this phone. Empty before the first sign-in. */
const owner = preference('records_owner', text, '')
const storedLists: string[] = []

/**
 * A list of the user's own records. It belongs to the account that last signed in here, also after a logout;
 * what was made before any sign-in goes to the first account.
 */
export class RecordStore<T> {
  private readonly list: Preference<T[]>

  constructor(key: string, reader: Reader<T>) {
    this.list = preference<T[]>(key, listOf(reader), [])
    storedLists.push(key)
  }

  get items(): readonly T[] {
    return this.list.get()
  }

  /** Each change sees what the one before it left. Gives whether the phone has kept it. */
  change(edit: (items: readonly T[]) => T[]): Promise<boolean> {
    return this.list.set(edit(this.list.get()))
  }
}

/** Puts the records of another account aside until it returns, and brings back those of this one. */
export function handRecordsTo(userId: string) {
  const former = owner.get()
  if (former === userId) return
  if (former !== '') {
    moveStoredTexts(storedLists.map(key => ({ from: key, to: `${key}@${former}` })))
    moveStoredTexts(storedLists.map(key => ({ from: `${key}@${userId}`, to: key })))
  }
  void owner.set(userId)
}
