import { laterEdits, notAfter, readEditTimes } from '../base/editTimes'
import { type KnownState, mergeRecords, withDates } from '../base/mergeRecords'
import { type LooseRecord, text } from '../base/readers'
import { forOwnServer } from '../platform/deployment'
import { editClock } from '../store/editClock'
import type { SyncedList, SyncedRecord } from '../store/SyncedList'
import { fieldsInParts, isPlain, type SyncKind, syncKinds, type WithPhotos } from '../store/syncKinds'
import { editedFields, newOperationId, withMeta } from '../store/syncMeta'
import type { RecordWrite } from '../store/writeRecords'
import { cloudRecord, syncedMeta } from './cloudRecord'
import type { PushEntry } from './pushChanges'
import { recordPhotos } from './recordPhotos'
import { payloadIn, type SyncedKind, subjectOf } from './SyncedKind'
import type { SyncRun } from './SyncRun'
import type { Applied } from './syncApi'

/** Where a kind differs from the others; most don't. */
interface Ways<T> {
  /** Which record goes first: the oldest change, unless this says otherwise. */
  order?(a: T, b: T): number
  /** What is sent: the record's own entry, and before or after it entries for its parts, such as a track's points. */
  entries?(record: T, own: PushEntry, run: SyncRun): AsyncIterable<PushEntry> | Iterable<PushEntry>
  /** Finds the record to which a change from the server belongs, where its id is not enough. */
  find?(id: string | undefined, remoteId: string | undefined): { id: string; here?: T } | undefined
  /** A record of the server's in the form in which it is stored here. */
  received?(cloud: LooseRecord): LooseRecord
  /** Whether this phone is changing it all the time, such as a track in recording: then its own state stays. */
  inUse?(here: T): boolean
  /** Changes the merged record before it is stored. */
  merged?(write: RecordWrite, merged: T, from: { here?: T; cloud: T; change: LooseRecord }): T
  everyPhoneHas?(id: string): boolean
  partsName?: string
  purge?(): Promise<unknown>
}

/** Records of which each field stays as it was changed last, on whichever phone. */
export function mergedByFields<Kind extends SyncKind, T extends SyncedRecord & WithPhotos<Kind>>(
  list: SyncedList<T, Kind>,
  ways: Ways<NoInfer<T>> = {},
): SyncedKind<Kind> {
  const { kind } = list
  const photos = recordPhotos(list)
  const {
    order = (a, b) => a.updatedAt - b.updatedAt,
    find = id => (id === undefined ? undefined : { id, here: list.get(id) }),
    everyPhoneHas,
  } = ways

  const stateOf = (record: T): KnownState => {
    const { knownAtDeletion } = record.syncMeta
    return { record: list.form.write(record), edits: photos.presentEdits(record), knownAtDeletion }
  }

  function payloadOf(record: T): LooseRecord {
    const { remoteId, syncMeta, ...payload } = list.form.write(photos.forOthers(record))
    if (isPlain(kind)) return payload
    const { edits: _, knownAtDeletion: __, ...meta } = syncMeta as LooseRecord
    return { ...payload, remoteId, syncMeta: meta }
  }

  /** The entry that sends a record, with what is stored after the answer. */
  function entryOf(record: T): PushEntry {
    const { id, remoteId = null, updatedAt, syncMeta } = record
    const { payload } = syncKinds[kind]
    const word = payload.replace('Payload', '')
    const opType = list.opType(record)
    const { edits, knownAtDeletion } = stateOf(record)
    return {
      operation: {
        opId: isPlain(kind) ? `${word}_${id}_${updatedAt}` : syncMeta.opId || newOperationId(opType),
        opType,
        entityType: kind,
        localId: id,
        remoteId,
        [payload]: payloadOf(record),
        ...forOwnServer({ edits: photos.editsForOthers(edits), knownAtDeletion }),
      },
      subject: subjectOf(kind, id),
      accepted: (write, answer) =>
        write.update(list, id, now => withMissingUnsent(acknowledged(now, record, answer))),
      refused: (write, lastSyncError) =>
        write.update(list, id, now => withMeta(now, { syncState: 'failed', lastSyncError })),
    }
  }

  const withMissingUnsent = (record: T) =>
    photos.areMissing(record) ? withMeta(record, { syncState: 'failed' }) : record

  /** The server's state of a record with what was changed later on this phone, which is then unsent. */
  function merged(cloud: KnownState, told: T, here?: T): T {
    const { record, edits, knownAtDeletion } = here ? mergeRecords(cloud, stateOf(here)) : cloud
    const isUndone = Boolean(record.deletedAt) !== Boolean(cloud.record.deletedAt)
    const later = Object.keys(laterEdits(cloud.edits, edits))
    const dirtyFields = isUndone ? [...new Set([...later, 'deletedAt'])] : later
    const read = list.form.read({ ...record, syncMeta: told.syncMeta })!
    const known = withMeta(photos.withThoseOf(here, read), { edits, knownAtDeletion })
    if (!here || dirtyFields.length === 0) return withMissingUnsent(known)
    const { version, baseVersion } = told.syncMeta
    const unsent = { ...here.syncMeta, version, baseVersion, dirtyFields, edits, knownAtDeletion }
    // Nobody has had this state yet, and some servers tell those of a folder apart by `updatedAt`.
    const updatedAt = known.updatedAt + 1
    const pending = withMeta({ ...known, updatedAt }, { ...unsent, syncState: 'pending' })
    return withMeta(pending, { opId: newOperationId(list.opType(pending)) })
  }

  return {
    kind,
    list,
    photos,
    everyPhoneHas,
    partsName: ways.partsName,
    purge: ways.purge ?? (() => list.purge()),
    async *unsent(run) {
      const waiting = list.items.filter(({ syncMeta }) => syncMeta.syncState !== 'synced').sort(order)
      await run.write(write => {
        for (const { id } of waiting.filter(isAhead)) write.update(list, id, notAhead)
      })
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
      const known = here && stateOf(here)
      const loose = cloudRecord(id, change, payload, list.mayMiss, known?.record)
      const syncMeta = syncedMeta(id, change, payload, here?.syncMeta)
      const told = list.form.read({ ...(ways.received?.(loose) ?? loose), syncMeta })
      if (!told) return
      run.failures.delete(subjectOf(kind, id))
      const record = list.form.write(told)
      const edits = readEditTimes(change.edits)
      const cloud =
        edits || !here || !known
          ? { record, edits: edits ?? {}, knownAtDeletion: readEditTimes(change.knownAtDeletion) }
          : withDates(
              record,
              known,
              told.updatedAt,
              fieldsInParts(kind),
              editedFields(here.syncMeta.dirtyFields),
            )
      const { version, baseVersion } = told.syncMeta
      const next =
        here && ways.inUse?.(here) ? withMeta(here, { version, baseVersion }) : merged(cloud, told, here)
      write.put(list, ways.merged?.(write, next, { here, cloud: told, change }) ?? next)
    },
    countAsUnsent(write) {
      for (const { id, syncMeta } of list.items)
        if (syncMeta.baseVersion !== undefined || !everyPhoneHas?.(id))
          write.update(list, id, record => withMeta(record, { syncState: 'pending', baseVersion: undefined }))
    },
  }
}

/** By now the phone knows the server's time, which it may not have when the user made the edits. */
const isAhead = ({ syncMeta }: SyncedRecord) =>
  Object.values(syncMeta.edits).some(time => time > editClock.now())
const notAhead = <T extends SyncedRecord>(record: T) =>
  withMeta(record, { edits: notAfter(Math.floor(editClock.now()), record.syncMeta.edits) })

/** The record after the server has taken it as `sent`. What has changed since is still to be sent. */
function acknowledged<T extends SyncedRecord>(record: T, sent: T, answer: Partial<Applied> = {}): T {
  const { version: present, baseVersion = 0, edits } = record.syncMeta
  const dirtyFields = Object.keys(laterEdits(sent.syncMeta.edits, edits))
  // When the same change was sent twice, the answer names the version of the first time.
  const version = Math.max(answer.serverVersion ?? present + 1, baseVersion)
  const known = withMeta(record, {
    syncState: dirtyFields.length > 0 ? 'pending' : 'synced',
    version,
    baseVersion: version,
    lastSyncedAt: answer.updatedAtServer ?? Date.now(),
    dirtyFields,
  })
  return { ...known, remoteId: answer.remoteId ?? record.remoteId }
}
