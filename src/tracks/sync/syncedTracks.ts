import { latestFirst } from '../../store/syncMeta'
import { mergedByFields } from '../../sync/mergedByFields'
import type { PushEntry } from '../../sync/pushChanges'
import { putNote } from '../../sync/syncNotes'
import { isRecordedHere, type TrackSession } from '../trackSession'
import { loadTrackPoints, purgeDeletedTracks, trackPoints, trackSessions } from '../trackStore'
import { pointsHere, pointsIn, pointsThere } from './knownPoints'
import { pointEntries } from './pointEntries'

/** Tracks on their way between the phones. Their points go out with them, and are fetched by `fetchMissingPoints`. */
export const syncedTracks = mergedByFields(trackSessions, {
  order: latestFirst,

  /** A track follows its points, so that none is ever known without them; one that is deleted goes before. */
  async *entries(session, own, run): AsyncIterable<PushEntry> {
    const { id, deletedAt } = session
    const sent = pointsIn(pointsThere(id))
    const points = await loadTrackPoints(id, { includeDeleted: true })
    const deleted = deletedAt !== undefined
    if (deleted) yield own
    const due = points.filter(({ seq }) => (deleted ? seq <= sent : seq > sent))
    for (const entry of pointEntries(session, due)) if (!run.failures.has(own.subject)) yield entry
    if (!deleted && !run.failures.has(own.subject)) yield own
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
    return { ...merged, status: statusOf(merged, here), endAt: merged.endAt ?? here?.endAt }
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
