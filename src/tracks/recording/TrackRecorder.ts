import { observableRef, runInAction } from 'mobx'
import { inTurn } from '../../base/inTurn'
import { makeModel } from '../../base/model'
import { uniqueMicroseconds } from '../../base/uniqueTime'
import { formatDate } from '../../common/format'
import { averageSpeed } from '../../objects/tracks/averageSpeed'
import { isOnWay, type TrackPoint, trackPointId } from '../../objects/tracks/trackPoint'
import {
  isRecordedHere,
  isUnfinished,
  lastPointOf,
  type TrackSession,
} from '../../objects/tracks/trackSession'
import { totalsAfter, totalsOf } from '../../objects/tracks/trackTotals'
import { deviceId } from '../../store/deviceId'
import { changedHere, latestFirst, readSyncMeta } from '../../store/syncMeta'
import type { TrackSample } from './trackSample'
import { samplePolicyVersion, WayJudge } from './WayJudge'

/** Where the recorder keeps its track; a test brings its own. */
interface TrackKeeper {
  find(id: string): TrackSession | undefined
  /** Those that are there, once they are read. */
  list(): Promise<readonly TrackSession[]>
  pointsOf(id: string): Promise<TrackPoint[]>
  /** The track together with its points from this number on, or nothing. */
  save(session: TrackSession, points: readonly TrackPoint[], from: number): Promise<void>
}

type Changes = Partial<Omit<TrackSession, 'id' | 'syncMeta'>>

/** Milliseconds; what is measured so soon after a tap tells where the user was at the tap. */
export const stillHere = 20_000

/**
 * Makes a track of samples, one track at a time. Every step has its moment, by the clock of the recording, whenever the
 * phone gets round to it. Each is stored at once, on top of what is stored, so that a folder given elsewhere stays. What
 * can't be stored has not happened: the promise fails.
 */
export class TrackRecorder {
  private trackId?: string
  points: readonly TrackPoint[] = []
  /** Where the user is in the middle of a step; missing at rest. */
  here?: TrackSample = undefined
  private judge = new WayJudge()
  /** When the user began, or went on after the last pause; what the phone tells late may be from before. */
  private pieceStartAt = 0
  /** Positions come in bursts, and none must be lost while the one before it is being stored. */
  private readonly next = inTurn()

  constructor(private readonly keeper: TrackKeeper) {
    makeModel<this, 'keeper' | 'judge' | 'pieceStartAt' | 'next'>(this, {
      points: observableRef,
      here: observableRef,
      keeper: false,
      judge: false,
      pieceStartAt: false,
      next: false,
    })
  }

  /** Missing unless one is being recorded, if only after a pause. */
  get session(): TrackSession | undefined {
    const session = this.trackId === undefined ? undefined : this.keeper.find(this.trackId)
    return session && isUnfinished(session) ? session : undefined
  }

  /** The position may be some seconds older than the user's tap. */
  start(sample: TrackSample, tappedAt = 0, folderId?: string) {
    return this.next(async () => {
      const time = Math.max(tappedAt, sample.sampledAt)
      const id = this.freeId(time)
      const first = pointFrom({ ...sample, sampledAt: time }, { sessionId: id, seq: 1, isKeyPoint: true })
      const session: TrackSession = {
        id,
        title: titleAt(time),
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
      this.pieceStartAt = time
      this.judge = new WayJudge()
      this.judge.believes(sample)
      await this.keeper.save(session, [first], 1)
      return session
    })
  }

  /** Two quick starts may begin at the same position. */
  private freeId(time: number): string {
    const id = `track_${time}`
    return this.keeper.find(id) ? this.freeId(time + 1) : id
  }

  /** Whether the sample has become a point. */
  add(sample: TrackSample): Promise<boolean> {
    return this.next(async () => {
      const { session } = this
      const measured = session && this.withinTrack(session, sample)
      if (!measured || !this.judge.believes(measured)) return false
      if (await this.addPoint(session, measured)) return true
      runInAction(() => {
        this.here = session.status === 'recording' && this.judge.moves ? measured : undefined
      })
      return false
    })
  }

  /** The user stops in the middle of a step. */
  private endStep() {
    return this.next(async () => {
      const { session, here } = this
      if (session?.status === 'recording' && here) await this.addPoint(session, here, true)
    })
  }

  private async addPoint(session: TrackSession, measured: TrackSample, isEnd = false): Promise<boolean> {
    const { points } = this
    const { pieceStartSeq = 1 } = session
    const isWay = (point: TrackPoint) => point.seq >= pieceStartSeq && isOnWay(point)
    const end = points.findLastIndex(point => isWay(point) && !this.judge.refutes(point))
    const last = points[end]
    const mistakes = points.slice(end + 1).filter(isWay)
    const isStep = !last || isEnd || this.judge.hasLeft(last, measured)
    const isNews = isStep || mistakes.length > 0 || measured.sampledAt - points.at(-1)!.sampledAt >= restPause
    if (!isNews) return false

    const point = pointFrom(measured, {
      sessionId: session.id,
      seq: points.at(-1)!.seq + 1,
      isKeyPoint: !last,
      qualityFlag: isStep ? 'valid' : 'stationary_filtered',
      distanceFromPrevMeters: last ? this.judge.wayFrom(last, measured) : 0,
      durationFromPrevMs: last ? measured.sampledAt - last.sampledAt : 0,
    })
    const grown = [...withoutWay(points, mistakes), point]
    const totals = mistakes.length > 0 ? totalsOf(grown) : isStep && totalsAfter(session, grown)
    const { distanceMeters } = totals || session
    point.cumulativeDistanceMeters = distanceMeters
    const activeDurationMs = Math.max(0, point.sampledAt - session.startAt - session.pausedDurationMs)
    const changed = changedTrack(session, `track_sample_${uniqueMicroseconds()}`, {
      ...totals,
      pointCount: grown.length,
      activeDurationMs,
      avgSpeedMps: averageSpeed(distanceMeters, activeDurationMs),
      // Of two states of a track the server keeps the one of the later time.
      updatedAt: Math.max(point.sampledAt, session.updatedAt + 1),
    })
    await this.save(changed, grown, mistakes[0] ?? point)
    return true
  }

  /** Missing where the track was not being recorded. What is measured soon after a pause has begun still ends its way. */
  private withinTrack({ status, pausedAt = 0 }: TrackSession, sample: TrackSample): TrackSample | undefined {
    const { sampledAt } = sample
    if (sampledAt < this.pieceStartAt || (status === 'paused' && sampledAt > pausedAt + stillHere))
      return undefined
    return status === 'paused' ? { ...sample, sampledAt: Math.min(sampledAt, pausedAt) } : sample
  }

  pause(at: number): Promise<boolean> {
    // Where the phone is full, the pause fails, too.
    this.endStep().catch(() => undefined)
    return this.change('recording', `track_pause_${at}`, () => ({ status: 'paused', pausedAt: at }), at)
  }

  resume(at: number): Promise<boolean> {
    const goOn = () => {
      this.judge = new WayJudge()
      this.pieceStartAt = at
      return {
        status: 'recording',
        pausedDurationMs: this.pausedUntil(at),
        pausedAt: undefined,
        pieceStartSeq: (this.points.at(-1)?.seq ?? 0) + 1,
      } as const
    }
    return this.change('paused', `track_resume_${at}`, goOn, at)
  }

  private change(from: TrackSession['status'], opId: string, changes: () => Changes, updatedAt: number) {
    return this.next(async () => {
      const { session } = this
      if (session?.status !== from) return false
      await this.keeper.save(changedTrack(session, opId, { ...changes(), updatedAt }), [], 1)
      return true
    })
  }

  /**
   * Gives the finished track; nothing when there is none to end. One that is ended in a pause was over when the pause
   * began, perhaps the evening before.
   */
  end(now: number): Promise<TrackSession | undefined> {
    return this.next(() => this.endAtOnce(now))
  }

  /** Before another account signs in, to whom the next records would belong. */
  async endAtOnce(now: number): Promise<TrackSession | undefined> {
    const { session, points } = this
    if (!session) return undefined
    const { pausedAt: at = now } = session
    const pausedDurationMs = this.pausedUntil(at)
    const activeDurationMs = Math.max(0, at - session.startAt - pausedDurationMs)
    const finished = changedTrack(session, `track_stop_${now}`, {
      status: 'completed',
      endAt: at,
      pausedAt: undefined,
      pausedDurationMs,
      activeDurationMs,
      avgSpeedMps: averageSpeed(session.distanceMeters, activeDurationMs),
      updatedAt: Math.max(now, session.updatedAt + 1),
    })
    await this.save(finished, points)
    return finished
  }

  private async save(session: TrackSession, points: readonly TrackPoint[], firstChanged?: TrackPoint) {
    await this.keeper.save(session, firstChanged ? points : [], firstChanged?.seq ?? 1)
    runInAction(() => {
      this.points = points
      this.here = undefined
    })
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

  /** Goes on with the track that this phone was recording when the app ended, unless it was over by a later moment. */
  restore(over = 0): Promise<TrackSession | undefined> {
    return this.next(async () => {
      if (this.session) return this.session
      const unfinished = (await this.keeper.list()).filter(isRecordedHere).sort(latestFirst)
      const session = unfinished.find(track => lastPointOf(track) >= over)
      for (const other of unfinished) {
        if (other === session) continue
        const end = { status: 'completed', endAt: lastPointOf(other) } as const
        await this.keeper.save(changedTrack(other, `track_stop_${end.endAt}`, end), [], 1)
      }
      if (!session) return undefined
      const points = await this.keeper.pointsOf(session.id)
      this.setTrack(session, points)
      const last = points.at(-1)
      this.judge = new WayJudge(last && last.seq >= (session.pieceStartSeq ?? 1) ? last : undefined)
      return session
    })
  }

  private setTrack(session: TrackSession, points: readonly TrackPoint[]) {
    this.trackId = session.id
    this.points = points
    this.here = undefined
    this.pieceStartAt = 0
  }
}

export const titleAt = (time: number) => `轨迹 ${formatDate(new Date(time), 'MM-dd HH:mm')}`

/** Milliseconds between two points of a phone at rest, which tell that it was on. */
const restPause = 12_000

const pointFrom = (
  sample: TrackSample,
  fields: Pick<TrackPoint, 'sessionId' | 'seq' | 'isKeyPoint'> & Partial<TrackPoint>,
): TrackPoint => ({
  ...sample,
  id: trackPointId(fields.sessionId, fields.seq),
  distanceFromPrevMeters: 0,
  durationFromPrevMs: 0,
  cumulativeDistanceMeters: 0,
  source: 'fused',
  qualityFlag: 'valid',
  createdAt: Date.now(),
  ...fields,
})

/** The points, some of which turned out to be no part of the way. They stay, as the cloud may have them. */
function withoutWay(points: readonly TrackPoint[], mistakes: readonly TrackPoint[]): readonly TrackPoint[] {
  const wrong = new Set(mistakes)
  if (wrong.size === 0) return points
  return points.map(point =>
    wrong.has(point) ? { ...point, qualityFlag: 'low_accuracy', isKeyPoint: false } : point,
  )
}

/**
 * The track after a step of its recording, which bears the time of the step and a name of its own. All other changes
 * go by `trackSessions`.
 */
function changedTrack(session: TrackSession, opId: string, changes: Changes): TrackSession {
  const syncMeta = changedHere(session.syncMeta, opId, [...dirtyNames(changes), 'updatedAt'])
  return { ...session, updatedAt: Date.now(), ...changes, syncMeta }
}

/** The four sides of its box are one field here. */
const dirtyNames = (changes: Changes) =>
  Object.keys(changes).map(name => (name.startsWith('bbox') ? 'bbox' : name))
