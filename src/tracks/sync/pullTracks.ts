/*
 * Takes one track change from the server into the phone's list. The payload is read into a track,
 * merged with the one here, given a status that fits its deletion, and put back with an `opId`
 * that tells whether anything is still to be sent. The notes about points are reset when a deleted
 * track returns.
 */
import { anyRecord, type LooseRecord, text } from '../../base/values'
import type { RecordWrite } from '../../store/writeRecords'
import { cloudRecord } from '../../sync/cloudRecord'
import type { SyncRun } from '../../sync/SyncRun'
import { mergedWithCloud } from '../../sync/syncedRecord'
import { putNote } from '../../sync/syncNotes'
import { isRecordedHere, readTrackSession, type TrackSession, writeTrackSession } from '../trackSession'
import { trackSessions } from '../trackStore'
import { pointsHere, pointsThere } from './knownPoints'
import { sentChanges, subjectOf, trackOpId } from './trackOperation'

/** Puts a track that the server reports into the list; one that is being recorded here is left alone. */
export function takeTrack(write: RecordWrite, change: LooseRecord, run: SyncRun) {
  const payload = anyRecord(change.sessionPayload)
  if (!payload) throw new Error('pull_change_missing_sessionPayload')
  const id = text(payload.id) ?? text(change.localId)
  // Without an id there is nothing to look up, and the change is dropped below without an error.
  const here = id ? trackSessions.get(id) : undefined
  const cloud = id && cloudTrack(id, change, payload, here)
  if (!cloud) return
  run.failures.delete(subjectOf(id))
  const merged =
    here && isRecordedHere(here)
      ? onVersionOf(cloud, here)
      : mergedWithCloud(here, cloud, opId => sentChanges(id).includes(opId))
  // Whoever brings a track back needs its points again.
  const cameBack = merged.deletedAt === undefined && (here?.deletedAt ?? cloud.deletedAt) !== undefined
  if (cameBack) for (const name of [pointsThere(id), pointsHere(id)]) putNote(write, name, 0)
  // A merge that still differs from the server's gets a fresh `opId`; a synced one keeps its own.
  const opId = merged.syncMeta.syncState === 'synced' ? merged.syncMeta.opId : trackOpId('session_upsert', id)
  write.put(trackSessions, {
    ...merged,
    status: statusOf(merged, here),
    syncMeta: { ...merged.syncMeta, opId },
  })
}

/** One phone may have discarded what another brings back. */
function statusOf({ deletedAt, status }: TrackSession, here?: TrackSession): TrackSession['status'] {
  if (deletedAt !== undefined) return 'discarded'
  // The merged status wins unless it is "discarded": with "discarded" merged and "paused" here,
  // the track is paused again. If neither is live, it counts as completed.
  const live = [status, here?.status].find(each => each !== 'discarded')
  return live ?? 'completed'
}

/**
 * Keeps everything recorded here and takes over just the server's version, as the base for the
 * next push.
 */
const onVersionOf = ({ syncMeta: { version } }: TrackSession, here: TrackSession): TrackSession => ({
  ...here,
  syncMeta: { ...here.syncMeta, version, baseVersion: version },
})

function cloudTrack(id: string, change: LooseRecord, payload: LooseRecord, here?: TrackSession) {
  const known = here && { record: here, written: writeTrackSession(here) }
  const cloud = cloudRecord(id, change, payload, known)
  // The deletion time decides, whatever status the server sends along.
  const status = cloud.deletedAt === undefined ? (cloud.status ?? 'completed') : 'discarded'
  return readTrackSession({ ...cloud, status })
}
