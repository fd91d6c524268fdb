import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { uniqueMicroseconds } from '../../base/uniqueTime'
import { deviceId } from '../../store/deviceId'
import { latestFirst, readSyncMeta } from '../../store/syncMeta'
import { averageSpeed } from '../averageSpeed'
import { formatTrackTime } from '../trackFormat'
import { isOnWay, type TrackPoint, trackPointId } from '../trackPoint'
import { isRecordedHere, isUnfinished, type TrackSession } from '../trackSession'
import { changedTrack } from './changedTrack'
import {
  classifySample,
  isTurn,
  isWorthKeeping,
  refutes,
  type Step,
  samplePolicyVersion,
  stepTo,
  type TrackSample,
  tooFarAway,
} from './sampleRules'
import { totalsAfter, totalsOf } from './trackTotals'

/** Where the recorder keeps its track; a test brings its own. */
interface TrackKeeper {
  find(id: string): TrackSession | undefined
  /** Those that are there, once they are read. */
  list(): Promise<readonly TrackSession[]>
  pointsOf(id: string): Promise<TrackPoint[]>
  /** The track together with its points from this number on, or nothing. */
  save(session: TrackSession, points: readonly TrackPoint[], from: number): Promise<void>
}

/**
 * Makes a track of samples, one track at a time. Each change is stored at once, on top of what is stored, so that
 * a folder given elsewhere stays. What cannot be stored has not happened: the promise fails.
 */
export class TrackRecorder {
  private trackId?: string
  points: readonly TrackPoint[] = []

  constructor(
    private readonly keeper: TrackKeeper,
    private readonly now = Date.now,
  ) {
    makeModel<this, 'keeper' | 'now'>(this, { points: observableRef, keeper: false, now: false })
  }

  /** Missing unless one is being recorded, if only after a pause. */
  get session(): TrackSession | undefined {
    const session = this.trackId === undefined ? undefined : this.keeper.find(this.trackId)
    return session && isUnfinished(session) ? session : undefined
  }

  async start(sample: TrackSample, folderId?: string): Promise<TrackSession> {
    const time = sample.sampledAt
    const id = this.freeId(time)
    const first = pointFrom(sample, stepTo(sample), {
      sessionId: id,
      seq: 1,
      isKeyPoint: true,
      createdAt: this.now(),
    })
    const session: TrackSession = {
      id,
      title: `轨迹 ${formatTrackTime(time)}`,
      description: '',
      status: 'recording',
      folderId,
      startAt: time,
      activeDurationMs: 0,
      pausedDurationMs: 0,
      avgSpeedMps: 0,
      ...totalsOf([first]),
      pointCount: 1,
      samplePolicyVersion,
      sourceType: 'manual',
      createdAt: time,
      updatedAt: time,
      syncMeta: { ...readSyncMeta({})!, opId: `track_session_start_${time}`, deviceId: deviceId() },
    }
    this.setTrack(session, [first])
    await this.keeper.save(session, [first], 1)
    return session
  }

  /** Two quick starts may begin at the same position. */
  private freeId(time: number): string {
    const id = `track_${time}`
    return this.keeper.find(id) ? this.freeId(time + 1) : id
  }

  /** Whether the track was being recorded then. A position may come when the pause after it has begun. */
  covers(time: number): boolean {
    const { status, pausedAt = 0 } = this.session ?? {}
    return status === 'recording' || time <= pausedAt
  }

  /** Whether the sample has become a point. */
  async append(sample: TrackSample): Promise<boolean> {
    const { session, points } = this
    if (!session || !this.covers(sample.sampledAt)) return false
    const way = this.wayEnd(session)
    const mistake = way[0] && refutes(sample, way[0]) ? way.shift() : undefined
    const [last, previous] = way
    const step = stepTo(sample, last)
    if (step.duration < 0) return false
    if (last && step.distance >= tooFarAway) {
      if (sample.onCourse) await this.pause(points.at(-1)!.sampledAt)
      return false
    }
    const seq = (points.at(-1)?.seq ?? 0) + 1
    const point = pointFrom(sample, step, {
      sessionId: session.id,
      seq,
      isKeyPoint: !last,
      createdAt: this.now(),
    })
    if (last && !mistake && !isWorthKeeping(point.qualityFlag, sample, step, isTurn(sample, last, previous)))
      return false
    const grown = [...points, point]
    if (mistake)
      grown[points.indexOf(mistake)] = { ...mistake, qualityFlag: 'low_accuracy', isKeyPoint: false }
    const totals = mistake ? totalsOf(grown) : isOnWay(point) && totalsAfter(session, point)
    const { distanceMeters } = totals || session
    point.cumulativeDistanceMeters = distanceMeters
    const activeDurationMs = Math.max(0, sample.sampledAt - session.startAt - session.pausedDurationMs)
    const changed = changedTrack(session, `track_sample_${uniqueMicroseconds()}`, {
      ...totals,
      pointCount: grown.length,
      activeDurationMs,
      avgSpeedMps: averageSpeed(distanceMeters, activeDurationMs),
      // Of two states of a track the server keeps the one of the later time.
      updatedAt: Math.max(sample.sampledAt, session.updatedAt + 1),
    })
    await this.keeper.save(changed, grown, mistake?.seq ?? seq)
    runInAction(() => {
      this.points = grown
    })
    return true
  }

  /** The last points of the way, the latest first. None from before a pause says how the track goes on. */
  private wayEnd({ pieceStartSeq = 1 }: TrackSession): TrackPoint[] {
    const found: TrackPoint[] = []
    for (let index = this.points.length - 1; index >= 0 && found.length < 3; index--) {
      const point = this.points[index]!
      if (point.seq < pieceStartSeq) break
      if (isOnWay(point)) found.push(point)
    }
    return found
  }

  /** `since` is for a pause that is only noticed later. */
  async pause(since = this.now()): Promise<boolean> {
    const now = this.now()
    return this.change('recording', `track_pause_${now}`, {
      status: 'paused',
      pausedAt: since,
      updatedAt: now,
    })
  }

  async resume(): Promise<boolean> {
    const now = this.now()
    return this.change('paused', `track_resume_${now}`, {
      status: 'recording',
      pausedDurationMs: this.pausedUntil(now),
      pausedAt: undefined,
      pieceStartSeq: (this.points.at(-1)?.seq ?? 0) + 1,
      updatedAt: now,
    })
  }

  private async change(from: TrackSession['status'], opId: string, changes: Partial<TrackSession>) {
    const { session } = this
    if (session?.status !== from) return false
    await this.keeper.save(changedTrack(session, opId, changes), [], 1)
    return true
  }

  /** Gives the finished track; nothing when there is none to end. */
  async stop(): Promise<TrackSession | undefined> {
    const { session } = this
    if (!session) return undefined
    const now = this.now()
    // One that is ended in a pause was over when the pause began, perhaps the evening before.
    const endAt = session.pausedAt ?? now
    const activeDurationMs = this.activeAt(endAt)
    const finished = changedTrack(session, `track_stop_${now}`, {
      status: 'completed',
      endAt,
      pausedAt: undefined,
      pausedDurationMs: this.pausedUntil(endAt),
      activeDurationMs,
      avgSpeedMps: averageSpeed(session.distanceMeters, activeDurationMs),
      updatedAt: now,
    })
    await this.keeper.save(finished, [], 1)
    return finished
  }

  /** Milliseconds without the pauses; during one it stands still. */
  activeAt(now: number): number {
    const { session } = this
    return session ? Math.max(0, now - session.startAt - this.pausedUntil(now)) : 0
  }

  private pausedUntil(now: number): number {
    const { pausedDurationMs = 0, pausedAt = now } = this.session ?? {}
    return pausedDurationMs + Math.max(0, now - pausedAt)
  }

  /** Goes on with the track that this phone was recording when the app ended. */
  async restore(): Promise<TrackSession | undefined> {
    if (this.session) return this.session
    const [session, ...others] = (await this.keeper.list()).filter(isRecordedHere).sort(latestFirst)
    if (!session) return undefined
    const points = await this.keeper.pointsOf(session.id)
    if (this.session) return this.session
    for (const other of others) {
      const end = { status: 'completed', endAt: other.updatedAt } as const
      await this.keeper.save(changedTrack(other, `track_stop_${this.now()}`, end), [], 1)
    }
    this.setTrack(session, points)
    return session
  }

  private setTrack({ id }: TrackSession, points: readonly TrackPoint[]) {
    this.trackId = id
    this.points = points
  }
}

function pointFrom(
  sample: TrackSample,
  step: Step,
  fields: Pick<TrackPoint, 'sessionId' | 'seq' | 'isKeyPoint' | 'createdAt'>,
): TrackPoint {
  const { onCourse: _, ...measured } = sample
  return {
    ...measured,
    id: trackPointId(fields.sessionId, fields.seq),
    distanceFromPrevMeters: step.distance,
    durationFromPrevMs: step.duration,
    cumulativeDistanceMeters: 0,
    source: 'fused',
    qualityFlag: classifySample(sample, step),
    ...fields,
  }
}
