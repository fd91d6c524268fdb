import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { uniqueMicroseconds } from '../../base/uniqueTime'
import { deviceId } from '../../store/deviceId'
import { latestFirst, readSyncMeta } from '../../store/syncMeta'
import { averageSpeed } from '../averageSpeed'
import { formatTrackTime } from '../trackFormat'
import { type TrackPoint, type TrackPointQuality, trackPointId } from '../trackPoint'
import { isRecordedHere, isUnfinished, type TrackSession } from '../trackSession'
import { changedTrack } from './changedTrack'
import {
  classifySample,
  isTurn,
  isWorthKeeping,
  leastAccuracy,
  longGap,
  type Step,
  samplePolicyVersion,
  stepTo,
  type TrackSample,
  topSpeed,
} from './sampleRules'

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
    const standing = { duration: 0, distance: 0, speed: 0, previousAccuracy: sample.accuracyMeters }
    const first = pointFrom(sample, standing, {
      sessionId: id,
      seq: 1,
      qualityFlag: classifySample(sample, standing),
      isKeyPoint: true,
      createdAt: this.now(),
    })
    const session: TrackSession = {
      id,
      title: `轨迹 ${formatTrackTime(time)}`,
      description: '',
      status: 'recording',
      folderId,
      ...startingAt(sample),
      samplePolicyVersion,
      sourceType: 'manual',
      createdAt: time,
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

  /** Whether the sample has become a point. */
  async append(sample: TrackSample): Promise<boolean> {
    const { session, points } = this
    const last = points.at(-1)
    if (session?.status !== 'recording' || !last) return false
    const valid = points.findLastIndex(isValid)
    const anchor = points[valid]
    const reference = anchor ?? last
    const step = stepTo(sample, reference)
    if (step.duration < 0) return false
    const exact = sample.accuracyMeters <= leastAccuracy
    if (points.length === 1 && exact && step.duration >= longGap && step.distance >= 60)
      return this.startAgain(session, last, sample)

    const previous = points[points.findLastIndex((point, index) => index < valid && isValid(point))]
    const quality = classifySample(sample, step)
    const turn = anchor !== undefined && isTurn(sample, anchor, previous)
    if (!isWorthKeeping(quality, sample, step, turn)) return false
    if (!anchor && last.isKeyPoint && exact && step.distance >= 50)
      return this.moveStart(session, last, sample)
    return this.add(session, sample, step, quality)
  }

  private async add(session: TrackSession, sample: TrackSample, step: Step, quality: TrackPointQuality) {
    const counts = quality === 'valid'
    const distanceMeters = session.distanceMeters + (counts ? step.distance : 0)
    const point = this.next(session, sample, step, quality, distanceMeters)
    const changes = {
      ...this.soFar(session, sample, distanceMeters),
      maxSpeedMps: Math.max(session.maxSpeedMps, topSpeed(quality, sample, step)),
      ...(counts && endingAt(sample, this.points.some(isValid) ? session : undefined)),
    }
    return this.keep(session, 'sample', changes, [...this.points, point], point.seq)
  }

  /** The first fix was far off, and so the track begins where the next one is. */
  private async moveStart(session: TrackSession, first: TrackPoint, sample: TrackSample) {
    const step = { duration: 0, distance: 0, speed: 0, previousAccuracy: 0 }
    const point = this.next(session, sample, step, 'valid', 0)
    const changes = {
      ...this.soFar(session, sample, session.distanceMeters),
      startLat: sample.lat,
      startLon: sample.lon,
      ...endingAt(sample),
    }
    const former: TrackPoint = { ...first, qualityFlag: 'low_accuracy', isKeyPoint: false }
    return this.keep(session, 'sample', changes, [former, point], 1)
  }

  /** Nothing but the first fix came for long: the track begins now. */
  private async startAgain(session: TrackSession, first: TrackPoint, sample: TrackSample) {
    const step = { duration: 0, distance: 0, speed: 0, previousAccuracy: 0 }
    const { sessionId, seq, createdAt } = first
    const kept = { sessionId, seq, createdAt, qualityFlag: 'valid', isKeyPoint: true } as const
    return this.keep(session, 'start_rebase', startingAt(sample), [pointFrom(sample, step, kept)], 1)
  }

  private next(
    session: TrackSession,
    sample: TrackSample,
    step: Step,
    qualityFlag: TrackPointQuality,
    distance: number,
  ): TrackPoint {
    return pointFrom(sample, step, {
      sessionId: session.id,
      seq: this.points.at(-1)!.seq + 1,
      qualityFlag,
      isKeyPoint: false,
      createdAt: this.now(),
      cumulativeDistanceMeters: distance,
    })
  }

  private soFar(session: TrackSession, { sampledAt }: TrackSample, distanceMeters: number) {
    const activeDurationMs = Math.max(0, sampledAt - session.startAt - session.pausedDurationMs)
    return {
      activeDurationMs,
      distanceMeters,
      avgSpeedMps: averageSpeed(distanceMeters, activeDurationMs),
      pointCount: session.pointCount + 1,
      updatedAt: sampledAt,
    }
  }

  private async keep(
    session: TrackSession,
    change: string,
    changes: Partial<TrackSession>,
    points: readonly TrackPoint[],
    from: number,
  ) {
    const opId = `track_${change}_${uniqueMicroseconds()}`
    await this.keeper.save(changedTrack(session, opId, changes), points, from)
    runInAction(() => {
      this.points = points
    })
    return true
  }

  async pause(): Promise<boolean> {
    const now = this.now()
    return this.change('recording', `track_pause_${now}`, { status: 'paused', pausedAt: now, updatedAt: now })
  }

  async resume(): Promise<boolean> {
    const now = this.now()
    return this.change('paused', `track_resume_${now}`, {
      status: 'recording',
      pausedDurationMs: this.pausedUntil(now),
      pausedAt: undefined,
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
    const activeDurationMs = this.activeAt(now)
    const finished = changedTrack(session, `track_stop_${now}`, {
      status: 'completed',
      endAt: now,
      pausedAt: undefined,
      pausedDurationMs: this.pausedUntil(now),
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
    const [session, ...others] = (await this.keeper.list()).filter(isRecordedHere).sort(latestFirst)
    if (!session) return undefined
    const points = await this.keeper.pointsOf(session.id)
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

const isValid = ({ qualityFlag }: TrackPoint) => qualityFlag === 'valid'

type PointFields = Pick<TrackPoint, 'sessionId' | 'seq' | 'qualityFlag' | 'isKeyPoint' | 'createdAt'> &
  Partial<TrackPoint>

function pointFrom(
  { onCourse: _, ...sample }: TrackSample,
  { distance, duration }: Step,
  fields: PointFields,
): TrackPoint {
  return {
    ...sample,
    id: trackPointId(fields.sessionId, fields.seq),
    distanceFromPrevMeters: distance,
    durationFromPrevMs: duration,
    cumulativeDistanceMeters: 0,
    source: 'fused',
    ...fields,
  }
}

/** The fields of a track that has just begun here. */
const startingAt = (sample: TrackSample) => ({
  startAt: sample.sampledAt,
  activeDurationMs: 0,
  pausedDurationMs: 0,
  distanceMeters: 0,
  avgSpeedMps: 0,
  maxSpeedMps: 0,
  pointCount: 1,
  startLat: sample.lat,
  startLon: sample.lon,
  ...endingAt(sample),
  updatedAt: sample.sampledAt,
})

/** Where the track ends now, and its box, which grows when there is one. */
const endingAt = ({ lat, lon }: TrackSample, box?: TrackSession) => ({
  endLat: lat,
  endLon: lon,
  bboxMinLat: Math.min(lat, box?.bboxMinLat ?? lat),
  bboxMinLon: Math.min(lon, box?.bboxMinLon ?? lon),
  bboxMaxLat: Math.max(lat, box?.bboxMaxLat ?? lat),
  bboxMaxLon: Math.max(lon, box?.bboxMaxLon ?? lon),
})
