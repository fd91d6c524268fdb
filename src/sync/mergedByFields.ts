import { type LooseRecord, text } from '../base/readers'
import type { SyncedList, SyncedRecord } from '../store/SyncedList'
import { type MergedBy, syncKinds, type WithPhotos } from '../store/syncKinds'
import { newOperationId } from '../store/syncMeta'
import type { RecordWrite } from '../store/writeRecords'
import { cloudRecord } from './cloudRecord'
import { acknowledged, mergedWithCloud } from './mergeRecords'
import type { PushEntry } from './pushChanges'
import { recordPhotos } from './recordPhotos'
import { payloadIn, type SyncedKind, subjectOf } from './SyncedKind'
import type { SyncRun } from './SyncRun'
import { putSentChanges, sentChanges } from './sentChanges'

/** Where a kind differs from the others; most don't. */
interface Ways<T> {
  /** Which record goes first: the oldest change, unless this says otherwise. */
  order?(a: T, b: T): number
  /** What is sent: the record's own entry, and before or after it entries for its parts, such as a track's points. */
  entries?(record: T, own: PushEntry, run: SyncRun): AsyncIterable<PushEntry> | Iterable<PushEntry>
  /** Finds the record to which a change from the server belongs, where its id is not enough. */
  find?(id: string | undefined, remoteId: string | undefined): { id: string; here?: T } | undefined
  /** A record of the server's in the form in which it is stored here. */
  received?(cloud: LooseRecord, payload: LooseRecord): LooseRecord
  /** Whether this phone is changing it all the time, such as a track in recording: then its own state stays. */
  inUse?(here: T): boolean
  /** Changes the merged record before it is stored. */
  merged?(write: RecordWrite, merged: T, cloud: T, here?: T): T
  partsName?: string
  purge?(): Promise<unknown>
}

/** Records of which each phone keeps what it has changed, and takes over the rest. */
export function mergedByFields<Kind extends MergedBy<'fields'>, T extends SyncedRecord & WithPhotos<Kind>>(
  list: SyncedList<T, Kind>,
  ways: Ways<NoInfer<T>> = {},
): SyncedKind<Kind> {
  const { kind } = list
  const photos = recordPhotos(list)
  const {
    order = (a, b) => a.updatedAt - b.updatedAt,
    find = id => (id === undefined ? undefined : { id, here: list.get(id) }),
  } = ways

  const entryOf = (record: T) => ownEntry(list, record, photos)

  return {
    kind,
    list,
    photos,
    partsName: ways.partsName,
    purge: ways.purge ?? (() => list.purge()),
    async *unsent(run) {
      const waiting = list.items.filter(({ syncMeta }) => syncMeta.syncState !== 'synced').sort(order)
      for (const { id } of waiting) {
        const subject = subjectOf(kind, id)
        const record = list.get(id)
        // What has failed in this run waits for the next one.
        if (!record || run.failures.has(subject)) continue
        if (photos.areAwaited(record)) run.failures.set(subject, 'pending_local_attachment_upload')
        else yield* ways.entries?.(record, entryOf(record), run) ?? [entryOf(record)]
      }
    },
    merge(write, change, run) {
      const payload = payloadIn(kind, change)
      const named = text(payload.id) ?? text(change.localId)
      const found = find(named, text(change.remoteId) ?? text(payload.remoteId))
      if (!found) return
      const { id, here } = found
      const known = here && { record: here, written: list.form.write(here) }
      const loose = cloudRecord(id, change, payload, list.mayMiss, known)
      const cloud = list.form.read(ways.received?.(loose, payload) ?? loose)
      if (!cloud) return
      run.failures.delete(subjectOf(kind, id))
      const merged =
        here && ways.inUse?.(here)
          ? onVersionOf(cloud, here)
          : mergedWithCloud(here, cloud, opId => sentChanges(kind, id).includes(opId))
      const kept = ways.merged?.(write, merged, cloud, here) ?? merged
      write.put(list, here && isNews(kept, here) ? withNewId(kept, list) : kept)
    },
  }
}

/** The entry that sends a record, with what is stored after the answer. */
function ownEntry<T extends SyncedRecord>(
  list: SyncedList<T>,
  record: T,
  photos: ReturnType<typeof recordPhotos<T, MergedBy<'fields'>>>,
): PushEntry {
  const { kind } = list
  const payload = list.form.write(photos.withoutMissing(record))
  const { id, remoteId = null, syncMeta } = record
  const opType = list.opType(record)
  const opId = syncMeta.opId || newOperationId(opType)
  return {
    operation: { opId, opType, entityType: kind, localId: id, remoteId, [syncKinds[kind].payload]: payload },
    subject: subjectOf(kind, id),
    sending: write => putSentChanges(write, kind, id, [...sentChanges(kind, id), opId]),
    accepted(write, answer) {
      // When the answer names no version, the server may report this change to us as if it were another phone's.
      putSentChanges(write, kind, id, answer?.serverVersion === undefined ? [opId] : [])
      const now = list.get(id)
      if (now) write.put(list, photos.withMissingUnsent(acknowledged(now, record, answer)))
    },
    refused(write, reason) {
      const now = list.get(id)
      const syncMeta = now && { ...now.syncMeta, syncState: 'failed' as const, lastSyncError: reason }
      if (now) write.put(list, { ...now, syncMeta })
    },
  }
}

const onVersionOf = <T extends SyncedRecord>({ syncMeta: { version } }: T, here: T): T => ({
  ...here,
  syncMeta: { ...here.syncMeta, version, baseVersion: version },
})

/** Whether the merged record differs from all that was sent so far, so that it needs an operation id of its own. */
const isNews = ({ syncMeta }: SyncedRecord, here: SyncedRecord) =>
  syncMeta.syncState !== 'synced' && syncMeta.baseVersion !== here.syncMeta.baseVersion

const withNewId = <T extends SyncedRecord>(record: T, { opType }: SyncedList<T>): T => ({
  ...record,
  syncMeta: { ...record.syncMeta, opId: newOperationId(opType(record)) },
})
