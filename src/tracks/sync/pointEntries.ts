/*
 * Cuts a track's points into batches of at most 500 and turns each into an entry for the push.
 * When a batch is accepted, its entry notes how far the server has come, which decides what is due
 * next time.
 */
import { uniqueMicroseconds } from '../../base/uniqueTime'
import type { PushEntry } from '../../sync/pushChanges'
import { subjectOf } from '../../sync/SyncedKind'
import { putNote } from '../../sync/syncNotes'
import { type TrackPoint, writeTrackPoint } from '../trackPoint'
import type { TrackSession } from '../trackSession'
import { pointsThere } from './knownPoints'

/** 500 points weigh some 200 kB. */
const pointsInBatch = 500

/** A track's points on their way to the server. The track has not arrived if some of them are refused. */
export function pointEntries(session: TrackSession, points: TrackPoint[]): PushEntry[] {
  const entries = []
  for (let start = 0; start < points.length; start += pointsInBatch)
    entries.push(entryOf(session, points.slice(start, start + pointsInBatch)))
  return entries
}

function entryOf({ id, remoteId }: TrackSession, points: TrackPoint[]): PushEntry {
  // Expects a batch that isn't empty and is in order of `seq`, since its ends name the whole
  // range.
  const [startSeq, endSeq] = [points[0]!.seq, points.at(-1)!.seq]
  // Points without `deletedAt` drop out here, so the lengths match only if the whole batch is
  // deleted; a mixed one goes as an upsert.
  const deletions = points.flatMap(({ deletedAt }) => deletedAt ?? [])
  const deleted = deletions.length === points.length
  const opType = deleted ? 'points_batch_delete' : 'points_batch_upsert'
  const part = `${startSeq}_${endSeq}`
  return {
    operation: {
      opId: `track_op_${opType}_${id}_${part}_${uniqueMicroseconds()}`,
      opType,
      entityType: 'track_point',
      localId: `${id}_${part}`,
      remoteId: remoteId ?? null,
      pointsPayload: {
        sessionId: id,
        startSeq,
        endSeq,
        points: points.map(writeTrackPoint),
        ...(deleted && { deletedAt: Math.max(...deletions) }),
      },
    },
    subject: subjectOf('track_session', id),
    accepted: write => putNote(write, pointsThere(id), deleted ? 0 : endSeq),
  }
}
