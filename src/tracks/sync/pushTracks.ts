/*
 * Feeds the push with tracks that aren't synced yet, a request's worth at a time. A generator
 * walks the tracks and yields their point batches and session entries in order; the source draws
 * from it until the request is full. Each entry carries its own callbacks, which write the outcome
 * back to the track or its notes. A failure recorded in the run under the track's subject stops
 * its remaining entries.
 */
import { latestFirst } from '../../store/syncMeta'
import type { RecordWrite } from '../../store/writeRecords'
import type { PushEntry, PushSource } from '../../sync/pushChanges'
import type { SyncRun } from '../../sync/SyncRun'
import { takenByServer } from '../../sync/syncedRecord'
import { putNote } from '../../sync/syncNotes'
import { type TrackPoint, writeTrackPoint } from '../trackPoint'
import { type TrackSession, writeTrackSession } from '../trackSession'
import { loadTrackPoints, trackSessions } from '../trackStore'
import { pointsIn, pointsThere } from './knownPoints'
import { putSentChanges, sentChanges, subjectOf, trackOpId } from './trackOperation'

/** 500 points weigh some 200 kB. */
const pointsInBatch = 500
/**
 * Session entries don't count towards this, so a request holds up to 5000 points. A track with 12
 * full batches sends 10 in one request, and 2 and then its session in the next.
 */
const batchesInRequest = 10

/** The tracks that the server does not know as they are, the latest change first. */
const pendingTrackSessions = () =>
  trackSessions.items.filter(({ syncMeta }) => syncMeta.syncState !== 'synced').sort(latestFirst)

export function tracksToPush(run: SyncRun): PushSource {
  // One generator serves all calls of the source, so each request goes on where the last one
  // stopped. The list of tracks is fixed here.
  const waiting = entriesOf(pendingTrackSessions(), run)
  return async most => {
    const entries: PushEntry[] = []
    for (let batches = 0; entries.length < most && batches < batchesInRequest; ) {
      const { value } = await waiting.next()
      if (!value) break
      entries.push(value)
      if (value.operation.entityType === 'track_point') batches++
    }
    return entries
  }
}

/** A track follows its points, so that none is ever known without them; one that is deleted goes before. */
async function* entriesOf(sessions: TrackSession[], run: SyncRun): AsyncGenerator<PushEntry, undefined> {
  for (const { id } of sessions) {
    const sent = pointsIn(pointsThere(id))
    const points = await loadTrackPoints(id, { includeDeleted: true })
    // Read again after the wait for the points, as the track may have changed or gone meanwhile.
    const session = trackSessions.get(id)
    if (!session) continue
    const deleted = session.deletedAt !== undefined
    if (deleted) yield sessionPushItem(session)
    // With 500 noted and points 1 to 1200 here, a live track sends 501 to 1000 and 1001 to 1200; a
    // deleted one sends 1 to 500, the part the server has.
    const batches = pointBatches(points.filter(({ seq }) => (deleted ? seq <= sent : seq > sent)))
    for (const batch of batches)
      if (!run.failures.has(subjectOf(id))) yield pointBatchPushItem(session, batch)
    // Checked anew, because a batch may have been refused since the generator last paused; the
    // session must not arrive without it.
    if (!deleted && !run.failures.has(subjectOf(id))) yield sessionPushItem(session)
  }
}

function sessionPushItem(session: TrackSession): PushEntry {
  const { id, status, deletedAt, syncMeta } = session
  const opType = deletedAt !== undefined || status === 'discarded' ? 'session_delete' : 'session_upsert'
  const opId = syncMeta.opId || trackOpId(opType, id)
  return {
    operation: {
      ...{ opId, opType, entityType: 'track_session', localId: id },
      remoteId: session.remoteId ?? null,
      sessionPayload: writeTrackSession(session),
    },
    subject: subjectOf(id),
    // Noted so that `takeTrack` can recognise this change when the server reports it, even if the
    // answer got lost.
    sending: write => putSentChanges(write, id, [...sentChanges(id), opId]),
    taken(write, answer) {
      putSentChanges(write, id, [opId])
      // The track may have been edited while the request was out, so the answer is applied to the
      // present record, along with the `opId` the entry was built from.
      const now = trackSessions.get(id)
      if (now) write.put(trackSessions, takenByServer(now, { opId: syncMeta.opId }, answer))
    },
    refused: (write, reason) => markTrackSessionSyncFailed(write, id, reason),
  }
}

function pointBatches(points: TrackPoint[]): TrackPoint[][] {
  const batches = []
  for (let start = 0; start < points.length; start += pointsInBatch)
    batches.push(points.slice(start, start + pointsInBatch))
  return batches
}

function pointBatchPushItem({ id, remoteId }: TrackSession, points: TrackPoint[]): PushEntry {
  const [startSeq, endSeq] = [points[0]!.seq, points.at(-1)!.seq]
  // Times of the deleted points alone; the batch is a deletion only if there are as many as
  // points.
  const deletions = points.flatMap(({ deletedAt }) => deletedAt ?? [])
  const deleted = deletions.length === points.length
  const opType = deleted ? 'points_batch_delete' : 'points_batch_upsert'
  const part = `${startSeq}_${endSeq}`
  return {
    operation: {
      ...{ opId: trackOpId(opType, id, part), opType, entityType: 'track_point' },
      ...{ localId: `${id}_${part}`, remoteId: remoteId ?? null },
      pointsPayload: {
        ...{ sessionId: id, startSeq, endSeq, points: points.map(writeTrackPoint) },
        ...(deleted && { deletedAt: Math.max(...deletions) }),
      },
    },
    subject: subjectOf(id),
    // The next push starts after `endSeq`, so batches have to be taken in rising order.
    taken: write => putNote(write, pointsThere(id), deleted ? 0 : endSeq),
    refused: (write, reason) => markTrackSessionSyncFailed(write, id, reason),
  }
}

/** It goes again with the next backup. */
function markTrackSessionSyncFailed(write: RecordWrite, id: string, reason: string) {
  const session = trackSessions.get(id)
  if (!session) return
  const syncMeta = { ...session.syncMeta, syncState: 'failed', lastSyncError: reason } as const
  write.put(trackSessions, { ...session, syncMeta })
}
