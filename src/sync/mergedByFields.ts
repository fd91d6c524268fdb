import { laterEdits, notAfter, readEditTimes } from '../base/editTimes'
import { type KnownState, mergeRecords, withDates } from '../base/mergeRecords'
import { type LooseRecord, text } from '../base/readers'
import { fieldsInParts, type SyncKind, type WithPhotos } from '../shared/syncKinds'
import { editClock } from '../store/editClock'
import type { SyncedList, SyncedRecord } from '../store/SyncedList'
import { editedFields, newOperationId, withMeta } from '../store/syncMeta'
import type { RecordWrite } from '../store/writeRecords'
import { cloudRecord, syncedMeta } from './cloudRecord'
import type { PushEntry } from './pushChanges'
import { recordEntry } from './recordEntry'
import { recordPhotos } from './recordPhotos'
import { payloadIn, type SyncedKind, subjectOf } from './SyncedKind'
import type { SyncRun } from './SyncRun'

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
    entries: entriesOf = (_, own) => [own],
    everyPhoneHas,
  } = ways

  const stateOf = (record: T): KnownState => {
    const { knownAtDeletion } = record.syncMeta
    return { record: list.form.write(record), edits: photos.presentEdits(record), knownAtDeletion }
  }

  /** The server's state as it has told it, or as far as can be said where it doesn't date edits. */
  function cloudState(told: T, change: LooseRecord, here?: T): KnownState {
    const record = list.form.write(told)
    const edits = readEditTimes(change.edits)
    if (edits) return { record, edits, knownAtDeletion: readEditTimes(change.knownAtDeletion) }
    if (!here) return { record, edits: {} }
    const unsent = editedFields(here.syncMeta.dirtyFields)
    return withDates(record, stateOf(here), told.updatedAt, fieldsInParts(kind), unsent)
  }

  /** The server's state with what was changed later on this phone, which the server has yet to hear. */
  function merged(told: T, change: LooseRecord, here?: T): T {
    const cloud = cloudState(told, change, here)
    const { record, edits, knownAtDeletion } = here ? mergeRecords(cloud, stateOf(here)) : cloud
    const later = Object.keys(laterEdits(cloud.edits, edits))
    const isUndone = Boolean(record.deletedAt) !== Boolean(cloud.record.deletedAt)
    const dirtyFields = isUndone ? [...new Set([...later, 'deletedAt'])] : later
    const read = list.form.read({ ...record, syncMeta: told.syncMeta })!
    const known = withMeta(photos.withThoseOf(here, read), { edits, knownAtDeletion })
    if (!here || dirtyFields.length === 0) return photos.withMissingUnsent(known)
    const { version, baseVersion } = told.syncMeta
    const unsent = { ...here.syncMeta, version, baseVersion, baseEdits: cloud.edits, dirtyFields }
    // Nobody has had this state yet, and some servers tell those of a folder apart by `updatedAt`.
    const updatedAt = known.updatedAt + 1
    const pending = withMeta(
      { ...known, updatedAt },
      { ...unsent, edits, knownAtDeletion, syncState: 'pending' },
    )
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
        else yield* entriesOf(record, recordEntry(list, photos, record), run)
      }
    },
    merge(write, change, run) {
      const payload = payloadIn(kind, change)
      const named = text(payload.id) ?? text(change.localId)
      const found = find(named, text(change.remoteId) ?? text(payload.remoteId))
      if (!found) return
      const { id, here } = found
      const loose = cloudRecord(id, change, payload, list.mayMiss, here && list.form.write(here))
      const syncMeta = syncedMeta(id, change, payload, here?.syncMeta)
      const told = list.form.read({ ...(ways.received?.(loose) ?? loose), syncMeta })
      if (!told) return
      run.failures.delete(subjectOf(kind, id))
      const { version, baseVersion } = syncMeta
      const next =
        here && ways.inUse?.(here) ? withMeta(here, { version, baseVersion }) : merged(told, change, here)
      write.put(list, ways.merged?.(write, next, { here, cloud: told, change }) ?? next)
    },
    countAsUnsent(write) {
      photos.countAsUnsent(write)
      for (const { id, syncMeta } of list.items)
        if (syncMeta.baseVersion !== undefined || !everyPhoneHas?.(id))
          write.update(list, id, record => withMeta(record, { syncState: 'pending', baseVersion: undefined }))
    },
  }
}

/**
 * By now the phone knows the server's time, which it may not have when the user made the edits. The version on which they
 * are based may itself be from a server whose clock was ahead, and stays the earlier one.
 */
const isAhead = ({ syncMeta }: SyncedRecord) =>
  Object.values(syncMeta.edits).some(time => time > editClock.now())
const notAhead = <T extends SyncedRecord>(record: T) =>
  withMeta(record, {
    edits: notAfter(Math.floor(editClock.now()), record.syncMeta.edits, record.syncMeta.baseEdits),
  })
