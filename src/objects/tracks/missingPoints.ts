/*
 * Finds tracks that hold fewer points here than their `pointCount`, fetches the points in portions
 * and stores them track by track. The `pointsHere` note marks a track as complete, so that later
 * runs need not load its points to count them. A track that stays incomplete gets no such note and
 * is asked for again by a later run.
 */
import type { SyncRun } from '../../sync/SyncRun'
import { fetchTrackPoints, SyncRefusal } from '../../sync/syncApi'
import { putNote } from '../../sync/syncNotes'
import { pointsHere, pointsIn, pointsThere } from './knownPoints'
import { readTrackPoint, type TrackPoint } from './trackPoint'
import type { TrackSession } from './trackSession'
import { listTracks, loadTrackPoints, putPoints } from './trackStore'

/** An answer holds the points of so many tracks, and no more points than can be taken in at once. */
const mostTracks = 80
const mostPoints = 10_000

/** Asks for the points of tracks that came from another phone, also of those that an earlier run did not get. */
export async function fetchMissingPoints(run: SyncRun, tracks = listTracks()): Promise<void> {
  const lacking: TrackSession[] = []
  for (const session of tracks) if (await lacksPoints(session, run)) lacking.push(session)
  while (lacking.length > 0) {
    run.say(`正在接收轨迹，还有 ${lacking.length} 条`)
    // `splice` takes the portion out of the list before the request, so the loop ends even when a
    // portion is refused or brings too few points.
    const portion = lacking.splice(0, countOfPortion(lacking))
    const points = await fetchTrackPoints(portion, run.signal).catch(error => {
      // A refusal costs only this portion, and is noted under its first track. Other errors, such
      // as an abort, end the whole fetch.
      if (!(error instanceof SyncRefusal)) throw error
      run.failures.set(`track_points ${portion[0]!.id}`, error.message)
      return []
    })
    const read = points.flatMap(point => readTrackPoint(point) ?? [])
    for (const session of portion)
      await keepPoints(
        session,
        read.filter(({ sessionId }) => sessionId === session.id),
        run,
      )
  }
}

async function lacksPoints(session: TrackSession, run: SyncRun): Promise<boolean> {
  const { id, pointCount } = session
  if (pointsIn(pointsHere(id)) >= pointCount) return false
  const isWhole = (await loadTrackPoints(id)).length >= pointCount
  if (isWhole) await run.write(write => putNote(write, pointsHere(id), pointCount))
  return !isWhole
}

/** At least one, however long it is. */
function countOfPortion(sessions: TrackSession[]): number {
  let [count, points] = [0, 0]
  for (const { pointCount } of sessions.slice(0, mostTracks)) {
    points += pointCount
    // Tracks of 6000, 3000 and 2000 points give a portion of two, as the third would make 11,000.
    // A first track of 15,000 goes alone; without the check of `count` the portion would be empty
    // and the loop would never end.
    if (count > 0 && points > mostPoints) break
    count++
  }
  return count
}

async function keepPoints(session: TrackSession, added: TrackPoint[], run: SyncRun) {
  const { id, pointCount } = session
  if (added.length === 0) return
  const stored = await loadTrackPoints(id, { includeDeleted: true })
  // Fetched points come last and so replace stored ones with the same `seq`. Deleted points are
  // loaded as well, so that they take part in this.
  const bySeq = new Map([...stored, ...added].map(point => [point.seq, point]))
  const points = [...bySeq.values()].sort((a, b) => a.seq - b.seq)
  const { seq: sent = 0 } = added.findLast(({ deletedAt }) => deletedAt === undefined) ?? {}
  await run.write(write => {
    putPoints(write, points)
    // The note never goes down here: points that this phone has already sent may lie beyond those
    // fetched.
    putNote(write, pointsThere(id), Math.max(sent, pointsIn(pointsThere(id))))
    const live = points.filter(({ deletedAt }) => deletedAt === undefined)
    // Deleted points don't count towards `pointCount`, just as in `lacksPoints`.
    if (live.length >= pointCount) putNote(write, pointsHere(id), pointCount)
  })
}
