import { wholeNumber } from '../../base/readers'
import { uniqueMicroseconds } from '../../base/uniqueTime'
import { deployment } from '../../platform/deployment'
import { latestFirst, withMeta } from '../../store/syncMeta'
import type { RecordWrite } from '../../store/writeRecords'
import { mergedByFields } from '../../sync/mergedByFields'
import type { PushEntry } from '../../sync/pushChanges'
import { type SyncedKind, subjectOf } from '../../sync/SyncedKind'
import { noteOf, putNote } from '../../sync/syncNotes'
import { pointsChanged, pointsHere, pointsIn, pointsThere, unchangedOf } from './knownPoints'
import { type TrackPoint, writeTrackPoint } from './trackPoint'
import { isRecordedHere, type TrackSession } from './trackSession'
import { loadTrackPoints, purgeDeletedTracks, trackPoints, trackSessions } from './trackStore'

const tracks = mergedByFields(trackSessions, {
  order: latestFirst,

  /** The track goes before its points, as some servers take none of a track that they don't know. */
  async *entries(session, own, run): AsyncIterable<PushEntry> {
    const { id } = session
    const deleted = session.deletedAt !== undefined
    if (deleted && deployment.ownServer) {
      // There the points go with their track.
      yield own
      return
    }
    if (noteOf(pointsChanged(id)) !== undefined) await run.write(write => putNote(write, pointsChanged(id)))
    const sent = pointsIn(pointsThere(id))
    const points = await loadTrackPoints(id, { includeDeleted: deleted })
    const due = pointEntries(
      session,
      points.filter(({ seq }) => (deleted ? seq <= sent : seq > sent)),
    )
    for (const entry of deleted ? [own, ...due] : untilLast(id, own, due))
      if (!run.failures.has(own.subject)) yield entry
  },

  received: cloud => ({
    ...cloud,
    status: cloud.deletedAt ? 'discarded' : (cloud.status ?? 'completed'),
  }),

  inUse: isRecordedHere,

  merged(write, merged, { here, cloud, change }) {
    const { id, deletedAt } = merged
    // Whoever brings a track back needs its points again.
    const cameBack = deletedAt === undefined && (here?.deletedAt ?? cloud.deletedAt) !== undefined
    const there = cameBack
      ? 0
      : (wholeNumber(noteOf(pointsThere(id))) ?? unchangedOf(id, wholeNumber(change.pointsThere) ?? 0))
    putNote(write, pointsThere(id), there)
    if (cameBack) putNote(write, pointsHere(id), 0)
    // Once a track has ended it stays so, whatever a server doesn't know of it.
    const known = { ...merged, status: statusOf(merged, here), endAt: merged.endAt ?? here?.endAt }
    const isWaiting = here !== undefined && here.syncMeta.syncState !== 'synced' && deletedAt === undefined
    return isWaiting && there < known.pointCount ? unfinished(known) : known
  },

  partsName: trackPoints.name,
  purge: purgeDeletedTracks,
})

/** Tracks on their way between the phones. Their points go out with them, and are fetched by `fetchMissingPoints`. */
export const syncedTracks: SyncedKind<'track_session'> = {
  ...tracks,
  countAsUnsent(write) {
    tracks.countAsUnsent(write)
    for (const { id } of trackSessions.items) putNote(write, pointsThere(id))
  },
}

/** One phone may have discarded what another brings back. */
function statusOf({ deletedAt, status }: TrackSession, here?: TrackSession): TrackSession['status'] {
  if (deletedAt !== undefined) return 'discarded'
  const live = [status, here?.status].find(each => each !== 'discarded')
  return live ?? 'completed'
}

/** The server knows the track, but not all of its points. */
const unfinished = (session: TrackSession) => withMeta(session, { syncState: 'pending' })

/** A track is synced when the last of its points have arrived. */
function untilLast(id: string, own: PushEntry, points: PushEntry[]): PushEntry[] {
  const last = points.at(-1)
  if (!last) return [own]
  const update = (write: RecordWrite, change: (session: TrackSession) => TrackSession) =>
    write.update(trackSessions, id, change)
  const first: PushEntry = {
    ...own,
    accepted(write, answer) {
      own.accepted(write, answer)
      update(write, unfinished)
    },
  }
  const rest = points.map(
    (entry): PushEntry => ({
      ...entry,
      refused: own.refused,
      accepted(write) {
        entry.accepted(write)
        if (entry === last)
          update(write, session =>
            withMeta(session, { syncState: session.syncMeta.dirtyFields.length > 0 ? 'pending' : 'synced' }),
          )
      },
    }),
  )
  return [first, ...rest]
}

/** 500 points weigh some 200 kB. */
const pointsInBatch = 500

/** A track's points on their way to the server. The track has not arrived if some of them are refused. */
function pointEntries(session: TrackSession, points: TrackPoint[]): PushEntry[] {
  const entries = []
  for (let start = 0; start < points.length; start += pointsInBatch)
    entries.push(entryOf(session, points.slice(start, start + pointsInBatch)))
  return entries
}

function entryOf({ id, remoteId }: TrackSession, points: TrackPoint[]): PushEntry {
  const [startSeq, endSeq] = [points[0]!.seq, points.at(-1)!.seq]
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
    accepted: write => putNote(write, pointsThere(id), deleted ? 0 : unchangedOf(id, endSeq)),
  }
}
