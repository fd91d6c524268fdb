import { latestFirst } from '../../store/syncMeta'
import type { RecordWrite } from '../../store/writeRecords'
import { mergedByFields } from '../../sync/mergedByFields'
import { acknowledged } from '../../sync/mergeRecords'
import type { PushEntry } from '../../sync/pushChanges'
import type { Applied } from '../../sync/syncApi'
import { putNote } from '../../sync/syncNotes'
import { isRecordedHere, type TrackSession } from '../trackSession'
import { loadTrackPoints, purgeDeletedTracks, trackPoints, trackSessions } from '../trackStore'
import { pointsHere, pointsIn, pointsThere } from './knownPoints'
import { pointEntries } from './pointEntries'

/** Tracks on their way between the phones. Their points go out with them, and are fetched by `fetchMissingPoints`. */
export const syncedTracks = mergedByFields(trackSessions, {
  order: latestFirst,

  /** The track goes before its points, as some servers take none of a track that they don't know. */
  async *entries(session, own, run): AsyncIterable<PushEntry> {
    const { id, deletedAt } = session
    const sent = pointsIn(pointsThere(id))
    const points = await loadTrackPoints(id, { includeDeleted: true })
    const deleted = deletedAt !== undefined
    const due = pointEntries(
      session,
      points.filter(({ seq }) => (deleted ? seq <= sent : seq > sent)),
    )
    for (const entry of deleted ? [own, ...due] : inParts(session, own, due))
      if (!run.failures.has(own.subject)) yield entry
  },

  received: cloud => ({
    ...cloud,
    status: cloud.deletedAt === undefined ? (cloud.status ?? 'completed') : 'discarded',
  }),

  inUse: isRecordedHere,

  merged(write, merged, cloud, here) {
    const { id, deletedAt } = merged
    // Whoever brings a track back needs its points again.
    const cameBack = deletedAt === undefined && (here?.deletedAt ?? cloud.deletedAt) !== undefined
    if (cameBack) for (const name of [pointsThere(id), pointsHere(id)]) putNote(write, name, 0)
    // Once a track has ended it stays so, whatever a server doesn't know of it.
    const known = { ...merged, status: statusOf(merged, here), endAt: merged.endAt ?? here?.endAt }
    const isWaiting = here !== undefined && here.syncMeta.syncState !== 'synced' && deletedAt === undefined
    return isWaiting && pointsIn(pointsThere(id)) < known.pointCount ? withPointsDue(known) : known
  },

  partsName: trackPoints.name,
  purge: purgeDeletedTracks,
})

/** One phone may have discarded what another brings back. */
function statusOf({ deletedAt, status }: TrackSession, here?: TrackSession): TrackSession['status'] {
  if (deletedAt !== undefined) return 'discarded'
  const live = [status, here?.status].find(each => each !== 'discarded')
  return live ?? 'completed'
}

/** The server knows the track, but not all of its points. */
function withPointsDue(session: TrackSession, lastSyncError?: string): TrackSession {
  const { syncMeta } = session
  const syncState = lastSyncError === undefined ? 'pending' : 'failed'
  const dirtyFields = [...new Set([...syncMeta.dirtyFields, 'points'])]
  return { ...session, syncMeta: { ...syncMeta, syncState, lastSyncError, dirtyFields } }
}

/** A track is synced when the last of its points have arrived. What the server says of it before, is noted at once. */
function inParts(session: TrackSession, own: PushEntry, points: PushEntry[]): PushEntry[] {
  if (points.length === 0) return [own]
  /** Missing until the server has the track. */
  let answer: Partial<Applied> | undefined
  const note = (write: RecordWrite, change = (known: TrackSession) => known) => {
    const now = trackSessions.get(session.id)
    if (!now) return
    const known = acknowledged(now, session, answer)
    // Where the server tells no version, the phone counts up, but only once.
    answer = { ...answer, serverVersion: known.syncMeta.version }
    write.put(trackSessions, change(known))
  }
  const first: PushEntry = {
    ...own,
    accepted(write, told) {
      own.accepted(write, told)
      answer = { ...told }
      note(write, known => withPointsDue(known))
    },
  }
  const rest = points.map(
    (entry, index): PushEntry => ({
      ...entry,
      accepted(write) {
        entry.accepted(write)
        if (index === points.length - 1) note(write)
      },
      refused(write, reason) {
        if (answer) note(write, known => withPointsDue(known, reason))
      },
    }),
  )
  return [first, ...rest]
}
