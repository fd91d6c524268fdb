import { compareStructural } from 'mobx'
import { type EditTimes, laterEdits } from './editTimes'
import { anyRecord, type LooseRecord, wholeNumber } from './readers'

/** A record in its stored form, as one of the user's phones or the server knows it. */
export interface KnownState {
  record: LooseRecord
  edits: EditTimes
  /** What a deletion knew, also one that has been undone. */
  knownAtDeletion?: EditTimes
}

/**
 * `here` with all that was changed later `there`. In whatever order states are merged, and however often, it comes to
 * the same; only what neither of them dates stays as it is `here`.
 *
 * A record is deleted when its deletions knew all of its edits: any other brings it back, as a deletion can be repeated.
 */
export function mergeRecords(here: KnownState, there: KnownState): KnownState {
  const later = laterEdits(here.edits, there.edits)
  const edits = { ...here.edits, ...later }
  const record = { ...here.record }
  for (const [name, value] of Object.entries(there.record)) if (!(name in record)) record[name] = value
  takeOver(Object.keys(later), there.record, record)
  record.updatedAt = Math.max(...[here, there].map(state => wholeNumber(state.record.updatedAt) ?? 0))
  const [one, other] = [deletionOf(here), deletionOf(there)]
  if (!one && !other) return { record, edits }
  const knownAtDeletion = { ...one, ...laterEdits(one ?? {}, other ?? {}) }
  const isDeleted = Object.keys(laterEdits(knownAtDeletion, edits)).length === 0
  record.deletedAt = isDeleted ? record.deletedAt || there.record.deletedAt || edits.deletedAt : null
  return { record, edits, knownAtDeletion }
}

/** Nobody edits what is deleted, so its deletion knew all of its edits. */
const deletionOf = ({ record, edits, knownAtDeletion }: KnownState): EditTimes | undefined =>
  record.deletedAt ? edits : knownAtDeletion

/** `here` with these fields, or parts of fields, as they are `there`. */
export function withFields<T extends object>(here: T, there: T, fields: string[]): T {
  const merged = { ...here } as LooseRecord
  takeOver(fields, there as LooseRecord, merged)
  return merged as T
}

/** A part of a field is named like "style.color". That of a list is an entry, which may have more dots. */
function takeOver(fields: string[], from: LooseRecord, to: LooseRecord) {
  const parts = new Map<string, string[]>()
  for (const field of fields) {
    const [, name = field, part] = /^(\w+)\.(.+)$/s.exec(field) ?? []
    const others = parts.get(name)
    if (part === undefined) to[name] = from[name]
    else if (others) others.push(part)
    else parts.set(name, [part])
  }
  for (const [name, own] of parts) to[name] = withParts(to[name], own, from[name])
}

/** For an object the values of these keys are taken over, for a list whether it has these entries. */
function withParts(whole: unknown, parts: string[], other: unknown): unknown {
  if (!Array.isArray(whole) && !Array.isArray(other)) {
    const values = anyRecord(other)
    return { ...anyRecord(whole), ...Object.fromEntries(parts.map(part => [part, values?.[part]])) }
  }
  const [here, there] = [new Set([whole ?? []].flat()), new Set([other].flat())]
  for (const part of parts) {
    if (there.has(part)) here.add(part)
    else here.delete(part)
  }
  return [...here]
}

/** The fields of `after` that are no longer as `before`; of those that are told `inParts`, the parts. */
export function changedFields(
  before: LooseRecord,
  after: LooseRecord,
  inParts: readonly string[] = [],
): string[] {
  return Object.keys(after).flatMap(name => {
    if (compareStructural(before[name], after[name])) return []
    return inParts.includes(name)
      ? changedParts(before[name], after[name]).map(part => `${name}.${part}`)
      : [name]
  })
}

/** The keys with another value, or the entries that only one of two lists has. */
function changedParts(before: unknown, after: unknown): string[] {
  if (Array.isArray(before) || Array.isArray(after)) {
    const [old, now] = [before, after].map(list => [list ?? []].flat() as string[]) as [string[], string[]]
    return [...old, ...now].filter(entry => !(old.includes(entry) && now.includes(entry)))
  }
  const [old, now] = [anyRecord(before) ?? {}, anyRecord(after) ?? {}]
  return Object.keys({ ...old, ...now }).filter(key => !compareStructural(old[key], now[key]))
}

/** What is told of a record beside its fields. */
const aboutIt = ['id', 'remoteId', 'createdAt', 'updatedAt', 'syncMeta']

/**
 * A state from somebody who doesn't date his edits. He knew all that is `known` here but `unsent`: so wherever else it
 * differs, it has been changed since, at this time.
 */
export function withDates(
  record: LooseRecord,
  known: KnownState,
  time: number,
  inParts: readonly string[],
  unsent: readonly string[] = [],
): KnownState {
  const edits: Record<string, number> = { ...known.edits }
  for (const field of unsent) delete edits[field]
  for (const field of changedFields(known.record, record, inParts))
    if (!unsent.includes(field) && !aboutIt.includes(field))
      edits[field] = Math.max(time, (edits[field] ?? 0) + 1)
  return { record, edits }
}
