import { anyRecord, type LooseRecord } from '../base/readers'
import type { SyncedRecord } from '../store/SyncedList'
import type { Applied } from './syncApi'

/**
 * The record after the server has taken it as `sent`. It is synced only if nothing has changed since; else
 * the server's version is the one on which the rest is based.
 */
export function acknowledged<T extends SyncedRecord>(record: T, sent: T, answer: Partial<Applied> = {}): T {
  const { syncMeta } = record
  const syncedAt = answer.updatedAtServer ?? Date.now()
  // When the same change was sent twice, the answer names the version of the first time.
  const version = Math.max(answer.serverVersion ?? syncMeta.version + 1, syncMeta.baseVersion ?? 0)
  const known = { ...syncMeta, version, baseVersion: version, lastSyncedAt: syncedAt }
  const remoteId = answer.remoteId ?? record.remoteId
  if (syncMeta.opId === sent.syncMeta.opId)
    return {
      ...record,
      remoteId,
      updatedAt: syncedAt,
      syncMeta: { ...known, syncState: 'synced', dirtyFields: [] },
    }
  const dirtyFields = syncMeta.dirtyFields.filter(
    field => !isSame(fieldOf(sent, field), fieldOf(record, field)),
  )
  return { ...record, remoteId, syncMeta: { ...known, dirtyFields } }
}

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** Some records name the four corners of their box together. */
const keysOf = (record: object, field: string) =>
  field === 'bbox' ? Object.keys(record).filter(key => key.startsWith(field)) : [field]

/** A part of a field is named like "style.color". That of a list may be an address, which has more dots. */
function partOf(field: string): [name: string, part?: string] {
  const [, name = field, part] = /^(\w+)\.(.+)$/s.exec(field) ?? []
  return [name, part]
}

function fieldOf(record: object, field: string): unknown {
  const fields = record as LooseRecord
  const [name, part] = partOf(field)
  if (part === undefined) return keysOf(record, field).map(key => fields[key])
  const whole = fields[name]
  return Array.isArray(whole) ? whole.includes(part) : anyRecord(whole)?.[part]
}

/** `whole` with one part as it is on this phone: for an object a key's value, for a list whether it has an entry. */
function withPart(whole: unknown, part: string, here: unknown): unknown {
  if (!Array.isArray(whole)) return { ...anyRecord(whole), [part]: here }
  if (!here) return whole.filter(entry => entry !== part)
  return whole.includes(part) ? whole : [...whole, part]
}

/** `cloud` with the unsent fields of this phone's record, or with the unsent parts of a field. */
function withFieldsOf<T extends object>(here: T, cloud: T, unsent: string[]): T {
  const merged = { ...cloud } as LooseRecord
  for (const field of unsent) {
    const [name, part] = partOf(field)
    if (part !== undefined) merged[name] = withPart(merged[name], part, fieldOf(here, field))
    else if (!unsent.some(each => each.startsWith(`${field}.`)))
      for (const key of keysOf(here, field)) merged[key] = (here as LooseRecord)[key]
  }
  return merged as T
}

/**
 * The record after `cloud` has come from the server. What was changed on this phone and has not been sent stays; the
 * rest is the server's. Where one phone deletes and the other edits, the edit wins: a deletion can be repeated.
 * `sentHere` says whether the server's state is one that this phone has sent.
 */
export function mergedWithCloud<T extends SyncedRecord>(
  here: T | undefined,
  cloud: T,
  sentHere: (opId: string) => boolean,
): T {
  if (!here || here.syncMeta.syncState === 'synced') return cloud
  const { syncMeta } = here
  const version = cloud.syncMeta.version
  if (version <= (syncMeta.baseVersion ?? 0)) return { ...here, remoteId: cloud.remoteId }
  if (here.deletedAt !== undefined && cloud.deletedAt !== undefined) return cloud

  const editedElsewhere = cloud.deletedAt === undefined && !sentHere(cloud.syncMeta.opId)
  const undeleted = here.deletedAt !== undefined && editedElsewhere
  // What went out without an answer has arrived: else this phone would undo what others make of it.
  const arrived = (field: string) =>
    sentHere(cloud.syncMeta.opId) && isSame(fieldOf(here, field), fieldOf(cloud, field))
  const unsent = syncMeta.dirtyFields.filter(
    field => !arrived(field) && !(undeleted && field === 'deletedAt'),
  )
  if (unsent.every(field => field === 'updatedAt')) return cloud
  // It is deleted on the server, which has to hear that this edit brings it back.
  const dirtyFields = cloud.deletedAt === undefined ? unsent : [...new Set([...unsent, 'deletedAt'])]
  return {
    ...withFieldsOf(here, cloud, unsent),
    deletedAt: undeleted ? undefined : here.deletedAt,
    syncMeta: { ...syncMeta, syncState: 'pending', version, baseVersion: version, dirtyFields },
  }
}
