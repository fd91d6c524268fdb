import { listOf } from '../../base/readers'
import { uniqueMicroseconds } from '../../base/uniqueTime'
import { RecordParts } from '../../store/RecordParts'
import { SyncedList } from '../../store/SyncedList'
import { latestFirst } from '../../store/syncMeta'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { putNote, syncNotes } from '../../sync/syncNotes'
import { pointsChanged, pointsIn, pointsThere } from './knownPoints'
import { readTrackPoint, type TrackPoint, writeTrackPoint } from './trackPoint'
import { type TrackSession, trackSessionForm } from './trackSession'

/** Every track of the user, deleted ones included. */
export const trackSessions = new SyncedList('track_session', {
  name: 'mapTrackSessionsV1',
  ...trackSessionForm,
  opType: ({ deletedAt, status }) =>
    deletedAt !== undefined || status === 'discarded' ? 'session_delete' : 'session_upsert',
})

/**
 * A hundred points lie in one row, so that a day's track is read at once. New ones have rows of their own until there
 * are a hundred: a recording adds one every few seconds, and shall write no more than that.
 */
const blockOf = (seq: number) => Math.floor((seq - 1) / 100)

interface Block {
  sessionId: string
  number: number
  points: TrackPoint[]
}

function blocksOf(points: readonly TrackPoint[]): Block[] {
  const blocks = new Map<string, Block>()
  for (const point of points) {
    const { sessionId } = point
    const number = blockOf(point.seq)
    const key = `${number} ${sessionId}`
    const block = blocks.get(key) ?? { sessionId, number, points: [] }
    blocks.set(key, block)
    block.points.push(point)
  }
  return [...blocks.values()]
}

const written = ({ points }: Block) => points.map(writeTrackPoint)

export const trackPoints = new RecordParts('mapTrackPointsV1', listOf(readTrackPoint))

/** Reads what must be known before a track or its points are written. */
export const loadTracks = () => Promise.all([trackSessions.load(), syncNotes.load()])

/** Those that are there, the latest change first. */
export const listTracks = (): TrackSession[] => [...trackSessions.live].sort(latestFirst)

/** A track's points in their order. */
export async function loadTrackPoints(
  sessionId: string,
  { includeDeleted = false } = {},
): Promise<TrackPoint[]> {
  const points = (await trackPoints.of(sessionId)).flat().sort(bySeqUp)
  return includeDeleted ? points : points.filter(({ deletedAt }) => deletedAt === undefined)
}

/** Stores what has been recorded: of all points in their order, those from `added` on are new or have changed. */
export function putRecorded(write: RecordWrite, points: readonly TrackPoint[], added: number) {
  const [first] = points
  if (!first) return
  const { sessionId } = first
  if (added <= sentPoints(points)) putNote(write, pointsThere(sessionId), added - 1)
  // A backup may just be sending them as they were.
  const changed = pointsIn(pointsChanged(sessionId)) || added
  if (added < points.at(-1)!.seq) putNote(write, pointsChanged(sessionId), Math.min(changed, added))
  putPoints(write, points, added)
}

/** Stores a track's points. Given all of them in their order, only those from `added` on are new or have changed. */
export function putPoints(write: RecordWrite, points: readonly TrackPoint[], added = 1) {
  const start = points.findLastIndex(({ seq }) => blockOf(seq) < blockOf(added)) + 1
  for (const block of blocksOf(points.slice(start))) {
    const { sessionId, number } = block
    const last = block.points.at(-1)!
    const isFull = blockOf(last.seq + 1) > number
    if (last.seq === added && block.points.length > 1 && !isFull)
      write.putPart(trackPoints, sessionId, [number, added], [writeTrackPoint(last)])
    else {
      write.removeParts(trackPoints, sessionId, number)
      write.putPart(trackPoints, sessionId, number, written(block))
    }
  }
}

const sentPoints = ([first]: readonly TrackPoint[]) => (first ? pointsIn(pointsThere(first.sessionId)) : 0)

const bySeqUp = (a: TrackPoint, b: TrackPoint) => a.seq - b.seq

export async function moveTrack(id: string, folderId: string): Promise<void> {
  await trackSessions.load()
  await writeRecords(write => {
    trackSessions.putChange(write, id, { folderId }, operationId('session-move'))
  })
}

/** The track and its points stay for a while, so that the server hears of it. */
export async function discardTrack(id: string, now = Date.now()): Promise<void> {
  await trackSessions.load()
  const points = await loadTrackPoints(id, { includeDeleted: true })
  const changes = { status: 'discarded', deletedAt: now } as const
  await writeRecords(write => {
    if (!trackSessions.putChange(write, id, changes, operationId('session-delete'))) return
    putPoints(
      write,
      points.map(point => ({ ...point, deletedAt: point.deletedAt ?? now })),
    )
  })
}

const operationId = (word: string) => `track_op_${word}_${uniqueMicroseconds()}`

/** Removes for good what the server has known to be deleted for a month. Gives how many tracks have gone. */
export const purgeDeletedTracks = (now = Date.now()): Promise<number> =>
  trackSessions.purge(now, (write, id) => write.removeParts(trackPoints, id))
