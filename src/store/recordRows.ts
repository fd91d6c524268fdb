import { anyRecord, type LooseRecord, wholeNumber } from '../base/readers'
import { whileItHasApp } from '../platform/oneWindow'
import { database, forgetInMemory, keepForGood } from './database'

/** An account's list, under its stored name. */
export interface ListName {
  owner: string
  list: string
}
export type RowId = readonly (string | number)[]

export interface RowChange {
  name: ListName
  id: RowId
  /** Gives the new row. Without it the row is removed, with every row whose id begins like its own. */
  row?: (stored: unknown) => unknown
}

/** Rows that are read at once: so few that the screen doesn't stand still. */
const portion = 200

export const keyOf = ({ owner, list }: ListName, id: RowId = []) => [owner, list, ...id]

/** Every key that begins like this one. */
const below = (name: ListName, id: RowId = []) => IDBKeyRange.bound(keyOf(name, id), [...keyOf(name, id), []])

export async function* readRows(name: ListName, start?: RowId) {
  const all = below(name, start)
  const read = async (range: IDBKeyRange) => {
    const { store } = (await database()).transaction('records')
    return Promise.all([store.getAllKeys(range, portion), store.getAll(range, portion)])
  }
  let next: ReturnType<typeof read> | undefined = read(all)
  while (next) {
    const [keys, rows]: [RowId[], unknown[]] = await next
    // The database looks for the next ones while these are taken in.
    next = keys.length === portion ? read(IDBKeyRange.bound(keys.at(-1), all.upper, true)) : undefined
    yield rows.map((row, index): [RowId, unknown] => [keys[index]!.slice(2), row])
  }
}

export const readRow = async (name: ListName, id: RowId): Promise<unknown> =>
  (await database()).get('records', keyOf(name, id))

type News = Pick<RowChange, 'name' | 'id'>[]
const listeners = new Set<(news: News) => void>()

/** Tells which rows were changed without the lists in memory. */
export const onMovedRows = (listen: (news: News) => void) => void listeners.add(listen)

/** A window that has slept hears late that another one has the app: by the time that the database answers. */
async function beginChange() {
  const transaction = (await database()).transaction('records', 'readwrite')
  await transaction.store.getKey([''])
  await whileItHasApp()
  return transaction
}

/** All of them or none. */
export async function writeRows(changes: readonly RowChange[]) {
  const transaction = await beginChange()
  const { store } = transaction
  try {
    const stored = await Promise.all(changes.map(({ name, id, row }) => row && store.get(keyOf(name, id))))
    for (const [index, { name, id, row }] of changes.entries()) {
      const written = row ? store.put(row(stored[index]), keyOf(name, id)) : store.delete(below(name, id))
      written.catch(toldByTransaction)
    }
    await transaction.done
  } catch (error) {
    abort(transaction)
    throw error
  }
  void keepForGood()
}

/** A record or draft of an account, with the parts that belong to it. */
export interface OwnRow {
  list: string
  id: string | number
}

/** The accounts of which anything is on this phone. */
export async function ownersHere(): Promise<string[]> {
  const { store } = (await database()).transaction('records')
  const owners: string[] = []
  let cursor = await store.openKeyCursor()
  while (cursor) {
    const owner = String(cursor.key[0])
    owners.push(owner)
    cursor = await cursor.continue([owner, []] as never)
  }
  return owners
}

export async function rowsOfOwner(owner: string): Promise<OwnRow[]> {
  const keys = await (await database()).getAllKeys('records', IDBKeyRange.bound([owner], [owner, []]))
  const rows = new Map(keys.map(([, list, id]) => [JSON.stringify([list, id]), { list, id } as OwnRow]))
  return [...rows.values()]
}

export interface OwnRecord extends OwnRow {
  row: unknown
}

/** What an account has in its lists, without the parts, which may be large. */
export async function recordsOfOwner(owner: string): Promise<OwnRecord[]> {
  const keys = await (await database()).getAllKeys('records', IDBKeyRange.bound([owner], [owner, []]))
  const lists = new Set(keys.flatMap(([, list, ...id]) => (id.length === 1 ? [String(list)] : [])))
  const records: OwnRecord[] = []
  for (const list of lists)
    for await (const portion of readRows({ owner, list }))
      for (const [[id], row] of portion) records.push({ list, id: id!, row })
  return records
}

export const recordIn = (row: unknown): LooseRecord => anyRecord(anyRecord(row)?.record) ?? {}

/** 0 for what has no time. */
export const changedAt = (row: unknown) => wholeNumber(recordIn(row).updatedAt) ?? 0

/** Where a row goes, which may be another list. */
export interface Move extends OwnRow {
  to: ListName
}

/**
 * Gives these rows, and those whose ids begin like theirs, to another account: all of them or none.
 * @param taken what a row becomes there, where there may be one already
 */
export async function moveRows(
  from: string,
  rows: readonly Move[],
  taken: (row: unknown, there: unknown) => unknown,
) {
  const transaction = await beginChange()
  const { store } = transaction
  for (const { list, id, to } of rows) {
    const range = below({ owner: from, list }, [id])
    const [keys, values] = await Promise.all([store.getAllKeys(range), store.getAll(range)])
    // First, as it may stay where it is and only change.
    void store.delete(range)
    for (const [index, key] of keys.entries()) {
      const newKey = keyOf(to, key.slice(2))
      void store.put(taken(values[index], await store.get(newKey)), newKey)
    }
  }
  await transaction.done
  const news = rows.flatMap(({ list, id, to }) =>
    [{ owner: from, list }, to].map(name => ({ name, id: [id] })),
  )
  for (const listen of listeners) listen(news)
}

/** All lists of one account. */
export async function removeRowsOf(owner: string) {
  forgetInMemory(owner)
  const { store, done } = await beginChange()
  await store.delete(IDBKeyRange.bound([owner], [owner, []]))
  await done
}

const toldByTransaction = () => undefined

function abort(transaction: { abort(): void; done: Promise<void> }) {
  transaction.done.catch(toldByTransaction)
  try {
    transaction.abort()
  } catch {
    // It had ended by itself.
  }
}
