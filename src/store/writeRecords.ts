import { runInAction } from 'mobx'
import { isPhoneFull } from '../platform/isPhoneFull'
import type { OwnedRecords } from './OwnedRecords'
import type { RecordParts } from './RecordParts'
import { type RowChange, writeRows } from './recordRows'

interface OwnList<T> {
  own: OwnedRecords<T>
  idOf(record: T): string
}

interface Step {
  /** The list that it changes; missing for parts, which are not in memory. */
  of?: { loaded: boolean; load(): Promise<void> }
  /** Nothing when there is nothing to change. */
  start(): { row: RowChange; end?(kept: boolean): void } | undefined
}

export class RecordWrite {
  readonly steps: Step[] = []

  put<T>(list: OwnList<T>, record: T) {
    this.change(list.own, list.idOf(record), record)
  }

  /** Changes the record as it is after the steps before; nothing happens when it has gone. */
  update<T>(list: OwnList<T>, id: string, change: (record: T) => T) {
    const { own } = list
    const start = () => {
      const found = own.known.find(id)
      return found && own.change(id, change(found.record))
    }
    this.steps.push({ of: own, start })
  }

  remove<T>(list: OwnList<T>, id: string) {
    this.change(list.own, id, undefined)
  }

  /** Several numbers make a part of a part: `[2, 7]` goes when `2` is removed. */
  putPart<T>(parts: RecordParts<T>, recordId: string, number: number | readonly number[], part: T) {
    const { own: name } = parts
    const id = [recordId, ...[number].flat()]
    this.steps.push({ start: () => ({ row: { name, id, row: () => part } }) })
  }

  /** All of them, unless a number is given. */
  removeParts(parts: RecordParts<unknown>, recordId: string, number?: number) {
    const { own: name } = parts
    const id = number === undefined ? [recordId] : [recordId, number]
    this.steps.push({ start: () => ({ row: { name, id } }) })
  }

  private change<T>(own: OwnedRecords<T>, id: string, record: T | undefined) {
    this.steps.push({ of: own, start: () => own.change(id, record) })
  }
}

const spares = new Set<() => Promise<boolean>>()

/** Lets go of what the phone keeps only while it has room, before a change is lost. Says whether there was any. */
export const whenPhoneIsFull = (letGo: () => Promise<boolean>) => void spares.add(letGo)

export async function letGoOfSpares(): Promise<boolean> {
  const freed = await Promise.all(Array.from(spares, letGo => letGo()))
  return freed.includes(true)
}

async function writeOrMakeRoom(rows: readonly RowChange[]) {
  try {
    await writeRows(rows)
  } catch (error) {
    if (!isPhoneFull(error) || !(await letGoOfSpares())) throw error
    await writeRows(rows)
  }
}

/**
 * Stores all that `collect` names, or nothing. It is seen at once; when the phone can't keep it, all goes back
 * to what is stored, and the promise fails.
 */
export async function writeRecords(collect: (write: RecordWrite) => void): Promise<void> {
  const write = new RecordWrite()
  collect(write)
  const { steps } = write
  if (steps.length === 0) return
  if (!steps.every(({ of }) => !of || of.loaded)) await Promise.all(steps.map(({ of }) => of?.load()))
  const changes = runInAction(() => steps.flatMap(step => step.start() ?? []))
  const end = (kept: boolean) =>
    runInAction(() => {
      for (const change of changes) change.end?.(kept)
    })
  if (changes.length === 0) return
  try {
    await writeOrMakeRoom(changes.map(({ row }) => row))
  } catch (error) {
    end(false)
    throw error
  }
  end(true)
}
