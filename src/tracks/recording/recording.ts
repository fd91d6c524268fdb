import { reaction, runInAction, when } from 'mobx'
import { hourMs, minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { askQuestion } from '../../common/popups/dialogs'
import { showToast, showToastNext } from '../../common/popups/toast'
import { currentLocation } from '../../location/currentLocation'
import type { LocationFix } from '../../location/locationFix'
import { getCurrentLocation } from '../../location/locationService'
import { pageStack } from '../../navigation/stack'
import { onAppState } from '../../platform/appState'
import { logError } from '../../platform/log'
import { stayWhile } from '../../store/carriedOver'
import { defaultFolderIdFor, ensureDefaultFolders } from '../../store/folderStore'
import { beforeHandOver } from '../../store/recordOwner'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { formatDuration, formatTrackTime } from '../trackFormat'
import type { TrackPoint } from '../trackPoint'
import { isRecordedHere, type TrackSession } from '../trackSession'
import { discardTrack, loadTrackPoints, loadTracks, putPoints, trackSessions } from '../trackStore'
import { sampleFrom } from './FixIntake'
import { RecorderFeed } from './RecorderFeed'
import { claimRecording } from './recordingLock'
import { hasLostLocation, prepareRecording, stabilityHint } from './recordingPermissions'
import { leastAccuracy, longGap } from './sampleRules'
import { TrackRecorder } from './TrackRecorder'

/**
 * The app's one recording. It belongs to no page: what measures follows from the stored track, whoever pauses,
 * ends or deletes it.
 */
class Recording {
  readonly recorder = new TrackRecorder({
    find: id => trackSessions.get(id),
    async list() {
      await loadTracks()
      // Another window may have ended one a moment ago.
      const unfinished = trackSessions.items.filter(isRecordedHere)
      await Promise.all(unfinished.map(({ id }) => trackSessions.own.refresh(id)))
      return trackSessions.items
    },
    pointsOf: loadTrackPoints,
    save: (session, points, from) => this.store(session, points, from),
  })
  /** What the buttons have started. */
  readonly step = new OneAtATime()
  /** The time, renewed each second while there is a track. */
  now = Date.now()
  /** What the phone should still allow, so that the track goes on behind a locked screen. */
  hint?: string
  private readonly feed = new RecorderFeed(this.recorder)
  private letOthers?: () => void
  /** How many changes the phone has not confirmed yet. */
  private storing = 0
  private stops: (() => void)[] = []

  constructor() {
    makeModel<this, 'feed' | 'letOthers' | 'stops'>(this, {
      feed: false,
      letOthers: false,
      stops: false,
      restoreTracks: false,
    })
    reaction(() => this.session?.status, this.follow)
    stayWhile(() => this.session !== undefined)
    // What cannot be stored has not ended, and another window must not begin beside it.
    reaction(
      () => !this.session && this.storing === 0,
      ended => ended && this.release(),
    )
    beforeHandOver(() => {
      if (this.session) this.recorder.stop().then(tellLeftBehind, notKept)
    })
  }

  /** Missing unless one is being recorded, if only after a pause. */
  get session(): TrackSession | undefined {
    return this.recorder.session
  }

  /** Milliseconds without the pauses. */
  get duration(): number {
    return this.recorder.activeAt(this.now)
  }

  /** No position comes any more. */
  get isSilent(): boolean {
    return this.feed.isSilent(this.now)
  }

  private async store(session: TrackSession, points: readonly TrackPoint[], from: number) {
    this.storing++
    try {
      await writeRecords(write => {
        write.put(trackSessions, session)
        putPoints(write, points, from)
      })
    } finally {
      runInAction(() => {
        this.storing--
      })
    }
  }

  start() {
    return this.attempt(async () => {
      const notes = this.session ? undefined : await prepareRecording()
      if (!notes) return
      const fix = await freshFix()
      if (!fix) return showToast('定位失败，无法开始轨迹记录')
      if (!(await this.claim({ ifAvailable: true }))) return showToast('另一个窗口正在记录轨迹')
      if (await this.restore()) return
      await ensureDefaultFolders()
      const { title } = await this.recorder.start(sampleFrom(fix), defaultFolderIdFor('track'))
      const { accuracy = 0 } = fix
      if (accuracy > leastAccuracy)
        notes.unshift(`定位精度较低(${accuracy.toFixed(0)}m)，已开始记录，系统将自动过滤异常点`)
      showToast([`轨迹记录已开始：${title}`, ...notes].join('\n'))
    })
  }

  pause() {
    return this.attempt(async () => {
      const hasPaused = await this.recorder.pause()
      showToast(hasPaused ? '轨迹记录已暂停' : '当前状态不可暂停')
      if (hasPaused) await this.catchUp()
    })
  }

  resume() {
    return this.attempt(async () => {
      // Else it would pause again at once.
      if ((await hasLostLocation()) && !(await prepareRecording())) return
      showToast((await this.recorder.resume()) ? '轨迹记录已继续' : '当前状态不可继续')
    })
  }

  /** Gives the track, unless it has led nowhere and the user does without it. */
  finish(): Promise<TrackSession | undefined> {
    return this.attempt(async () => {
      // The track ends now, however long its last position takes.
      if (await this.recorder.pause()) await this.catchUp()
      const track = await this.recorder.stop()
      if (track && (track.distanceMeters > 0.1 || (await isWantedAllTheSame(track)))) return track
      if (track) await discardTrack(track.id)
      showToast(track ? '轨迹距离为 0，本次记录未保存' : '当前状态不可结束')
      return undefined
    })
  }

  /**
   * Adds where the track has just paused. After a sleep of the phone the user may be quicker than its first position, and
   * the way since the last was lost.
   */
  private async catchUp() {
    const { pausedAt = 0 } = this.session ?? {}
    const last = this.recorder.points.at(-1)
    if (!last || pausedAt - last.sampledAt < longGap) return
    const fix = await freshFix()
    // The phone may have been locked at once, and the user has gone on before it woke.
    if (fix && Date.now() - pausedAt <= stillHere) await this.feed.receive({ ...fix, timestamp: pausedAt })
  }

  /** What cannot be stored has not happened, and the button may be tried again. */
  private attempt<T>(step: () => Promise<T>): Promise<T | undefined> {
    return this.step.run(() =>
      step().catch(error => {
        notKept(error)
        if (!this.session) this.release()
        return undefined
      }),
    )
  }

  /** Goes on with what was being recorded when the app was ended, or another of its windows. */
  async restoreTracks(signal: AbortSignal) {
    await loadTracks()
    while (!signal.aborted) {
      await when(() => !this.session && trackSessions.items.some(isRecordedHere), { signal })
      await this.claim({ signal })
      if (!(await this.restore())) this.release()
    }
  }

  /** Whether there was such a track. Only for the window that holds the lock. */
  private async restore(): Promise<boolean> {
    const track = await this.recorder.restore()
    if (!track) return false
    if (!(await this.pauseAfterSleep())) void tell(`已恢复未结束轨迹（${stateOf(track)}）`)
    return true
  }

  /**
   * Whether the phone was off or asleep for so long that the user must have gone home or to bed. The track then has
   * paused since it last knew of him. `awakeAt` is when the app has last run, whether or not it was told a position.
   */
  private async pauseAfterSleep(awakeAt = 0): Promise<boolean> {
    const since = Math.max(awakeAt, this.session?.updatedAt ?? 0)
    const hasSlept = this.session?.status === 'recording' && Date.now() - since >= longestSleep
    return hasSlept && this.recorder.pause(since)
  }

  private async claim(options: LockOptions): Promise<boolean> {
    const letOthers = this.letOthers ?? (await claimRecording(options))
    // A start and `restoreTracks` may both have asked, and only one of them gets the lock.
    this.letOthers ??= letOthers
    return this.letOthers !== undefined
  }

  private release() {
    this.letOthers?.()
    this.letOthers = undefined
  }

  private follow(status: TrackSession['status'] | undefined, before?: TrackSession['status']) {
    for (const stop of this.stops.splice(0)) stop()
    this.hint = undefined
    if (!status) return
    this.now = Date.now()
    this.stops.push(every(1000, this.tick))
    if (status === 'paused') return before && this.tellBreak()
    this.stops.push(this.feed.start(), every(15_000, this.checkRights), onAppState(this.checkRights))
    void this.checkRights()
  }

  /** Of a pause that was only noticed later. */
  private tellBreak() {
    const { pausedAt = this.now } = this.session!
    if (this.now - pausedAt < longGap) return
    onceInFront(() => tell(`轨迹在 ${formatTrackTime(pausedAt)} 中断，已从那时起暂停`))
  }

  private tick() {
    const before = this.now
    this.now = Date.now()
    this.pauseAfterSleep(before).catch(notKept)
  }

  /** Without the permission nothing comes any more, and the time would run on. */
  private async checkRights() {
    const [hint, lost] = await Promise.all([stabilityHint(), hasLostLocation()])
    if (this.session?.status !== 'recording') return
    runInAction(() => {
      this.hint = hint
    })
    if (lost && (await this.recorder.pause())) onceInFront(() => showToast('定位权限已关闭，轨迹记录已暂停'))
  }
}

/** Asks before minutes of recording are deleted. Whoever closes the question keeps the track. */
const isWantedAllTheSame = async ({ activeDurationMs }: TrackSession) =>
  activeDurationMs >= minuteMs &&
  !(await askQuestion({
    title: '轨迹距离为 0',
    content: `已记录 ${formatDuration(activeDurationMs)}，但没有测到移动。要删除这条记录吗？`,
    confirm: '删除',
    cancel: '保留',
    destructive: true,
  }))

/** Now, or as soon as the user is back. */
function onceInFront(run: () => void) {
  if (!document.hidden) return run()
  const stopWaiting = onAppState(inFront => {
    if (!inFront) return
    stopWaiting()
    run()
  })
}

function every(milliseconds: number, run: () => unknown) {
  const timer = setInterval(run, milliseconds)
  return () => clearInterval(timer)
}

function notKept(error: unknown) {
  logError('[Track] 操作未能保存', error)
  showToast('轨迹未能保存，请检查手机存储空间后重试')
}

/** Milliseconds; a shorter sleep may lie within a trip. */
const longestSleep = 8 * hourMs

const stateOf = ({ status }: TrackSession) => (status === 'paused' ? '暂停中' : '记录中')

/** As soon as the user sees a page. */
async function tell(text: string) {
  await when(() => pageStack.path !== '/')
  showToast(text)
}

/** Without a new account, the former one was removed, and its track with it. */
const tellLeftBehind = () => session.signedIn && void showToastNext('轨迹记录已结束，保存在原来的账号中')

/** Milliseconds; what was measured so long before or after says nothing of where the user is. */
const stillHere = 20_000

async function freshFix(): Promise<LocationFix | undefined> {
  const fix = await getCurrentLocation({ forceFresh: true, allowIpFallback: false })
  const now = Date.now()
  const ageOf = ({ timestamp = 0 }: LocationFix) => now - timestamp
  // A phone at rest may have told of this place long ago.
  if (fix) return ageOf(fix) > 5000 ? { ...fix, timestamp: now } : fix
  const last = currentLocation.fix
  return last && !last.isIpLocation && ageOf(last) >= 0 && ageOf(last) <= stillHere ? last : undefined
}

export const recording = new Recording()
