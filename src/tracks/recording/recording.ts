import { observableRef, reaction, runInAction, when } from 'mobx'
import { minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { askQuestion } from '../../common/popups/dialogs'
import { showToast, showToastNext } from '../../common/popups/toast'
import { currentLocation } from '../../location/currentLocation'
import type { LocationFix } from '../../location/locationFix'
import { shareMove } from '../../location/shareLocation'
import { pageStack } from '../../navigation/stack'
import { formatDuration, formatTrackTime } from '../../objects/tracks/trackFormat'
import { isRecordedHere, type TrackSession } from '../../objects/tracks/trackSession'
import {
  discardTrack,
  loadTrackPoints,
  loadTracks,
  putRecorded,
  trackSessions,
} from '../../objects/tracks/trackStore'
import { onAppState, onceInFront } from '../../platform/appState'
import { logError } from '../../platform/log'
import { readDeviceId } from '../../store/deviceId'
import { defaultFolderIdFor, ensureDefaultFolders } from '../../store/folderStore'
import { beforeHandOver, lastSignOut } from '../../store/recordOwner'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { FixSource } from './FixSource'
import { hasLostLocation, prepareRecording, stabilityHint } from './recordingPermissions'
import { TrackClock } from './TrackClock'
import { stillHere, TrackRecorder, titleAt } from './TrackRecorder'
import { sampleFrom, type TrackSample } from './trackSample'

/**
 * The app's one recording. It belongs to no page. The user's taps say from when to when the track goes on, and count from
 * their moment, however long the phone needs; its positions say where, whenever they come.
 */
class Recording {
  readonly recorder = new TrackRecorder({
    find: id => trackSessions.get(id),
    async list() {
      await loadTracks()
      return trackSessions.items
    },
    pointsOf: loadTrackPoints,
    save: (session, points, from) =>
      writeRecords(write => {
        write.put(trackSessions, session)
        putRecorded(write, points, from)
      }),
  })
  /** What the buttons have started. */
  readonly step = new OneAtATime()
  private readonly beginning = new OneAtATime()
  /** The time, renewed each second while there is a track. */
  now = 0
  /** No position comes any more. */
  isSilent = false
  /** What the phone should still allow, so that the track goes on behind a locked screen. */
  hint?: string = undefined
  /** The user has started at this moment of the phone's clock. The track begins with the first position. */
  awaited?: { at: number; notes: readonly string[] } = undefined
  /** The user has started, and not thought better of it. */
  private isWanted = false
  /** The next position tells where the track has just paused. */
  closing = false
  /** When the last position was measured, by the clock of the recording. */
  private heardAt = 0
  private readonly clock = new TrackClock()
  private readonly source = new FixSource(
    fix => void this.receive(fix),
    () => this.notice,
  )
  private toldAt = 0

  constructor() {
    makeModel<this, 'clock' | 'source' | 'toldAt' | 'isWanted'>(this, {
      awaited: observableRef,
      isWanted: false,
      clock: false,
      source: false,
      toldAt: false,
      restoreTracks: false,
    })
    during(
      () => this.session !== undefined,
      () => every(1000, this.tick),
    )
    during(
      () => this.isMeasuring,
      () => this.source.follow(),
    )
    during(() => this.session?.status === 'recording', this.watchRights)
    beforeHandOver(() => {
      // That of a guest becomes the user's, and goes on as soon as it lies among his.
      if (this.session && !trackSessions.isGuests(this.session.id))
        this.recorder.endAtOnce(this.clock.now).then(tellLeftBehind, notKept)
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

  private get isMeasuring(): boolean {
    return this.awaited !== undefined || this.closing || this.session?.status === 'recording'
  }

  start() {
    return this.attempt(async () => {
      if (this.session || this.awaited) return
      this.isWanted = true
      const notes = await prepareRecording(() => this.isWanted)
      if (!notes || !this.isWanted || (await this.restore())) return
      // By its id the phone knows its own track again after a restart.
      await Promise.all([ensureDefaultFolders(), readDeviceId()])
      if (!this.isWanted) return
      this.clock.begin()
      runInAction(() => {
        this.awaited = { at: Date.now(), notes }
      })
      const known = positionNow()
      if (known) await this.receive(known)
      else showToast('正在等待卫星定位，定位后自动开始记录')
    })
  }

  /** Before the first position has come. */
  cancel() {
    this.isWanted = false
    this.awaited = undefined
  }

  pause() {
    const at = this.clock.now
    return this.attempt(async () => {
      showToast((await this.pauseAt(at)) ? '轨迹记录已暂停' : '当前状态不可暂停')
    })
  }

  resume() {
    this.close()
    const at = this.clock.now
    return this.attempt(async () => {
      // Else it would pause again at once.
      if ((await hasLostLocation()) && !(await prepareRecording())) return
      const hasResumed = await this.recorder.resume(at)
      showToast(hasResumed ? '轨迹记录已继续' : '当前状态不可继续')
      // A browser may be locked before it has measured anything.
      const known = hasResumed && positionNow()
      if (known) await this.receive({ ...known, timestamp: Date.now() })
    })
  }

  /** Gives the track, unless it has led nowhere and the user does without it. */
  finish(): Promise<TrackSession | undefined> {
    const at = this.clock.now
    return this.attempt(async () => {
      await this.pauseAt(at)
      await when(() => !this.closing)
      const track = await this.recorder.end(this.clock.now)
      if (track && (track.distanceMeters > 0.1 || (await isWantedAllTheSame(track)))) return track
      if (track) await discardTrack(track.id)
      showToast(track ? '轨迹距离为 0，本次记录未保存' : '当前状态不可结束')
      return undefined
    })
  }

  /** After a sleep of the phone the user may be quicker than its first position, which then still ends the way. */
  private pauseAt(at: number): Promise<boolean> {
    if (this.session?.status === 'recording' && at - this.heardAt > usualPause) {
      this.closing = true
      this.source.ask()
      void when(() => this.heardAt >= at, { timeout: stillHere })
        .catch(() => undefined)
        .then(this.close)
    }
    return this.recorder.pause(at)
  }

  /** The user waits for no further position. */
  close() {
    this.closing = false
  }

  /** What cannot be stored has not happened, and the button may be tried again. */
  private attempt<T>(step: () => Promise<T>): Promise<T | undefined> {
    return this.step.run(() =>
      step().catch(error => {
        notKept(error)
        return undefined
      }),
    )
  }

  private async receive(fix: LocationFix) {
    shareMove(fix)
    const begins = this.awaited !== undefined && !this.beginning.busy
    const sample = sampleFrom(fix, this.clock.momentOf(fix.timestamp ?? Date.now()))
    const taken = begins ? this.beginning.run(() => this.begin(sample)) : this.recorder.add(sample)
    runInAction(() => {
      this.heardAt = Math.max(this.heardAt, sample.sampledAt)
    })
    await taken.catch(this.notStored)
  }

  private async begin(sample: TrackSample) {
    const { at, notes } = this.awaited!
    const { accuracyMeters: accuracy } = sample
    const poor = `定位精度较低(${accuracy.toFixed(0)}m)，已开始记录，系统将自动过滤异常点`
    try {
      const tappedAt = this.clock.momentOf(at)
      const { title } = await this.recorder.start(sample, tappedAt, defaultFolderIdFor('track'))
      const all = [`轨迹记录已开始：${title}`, ...(accuracy > poorAccuracy ? [poor] : []), ...notes]
      showToast(all.join('\n'))
    } finally {
      this.cancel()
    }
  }

  private notStored(error: unknown) {
    if (!this.session) return notKept(error)
    logError('[Track] 轨迹点未能保存', error)
    if (Date.now() - this.toldAt < minuteMs) return
    this.toldAt = Date.now()
    showToast('手机存储空间不足，轨迹暂时无法保存')
  }

  /** Goes on with what was being recorded when the app was ended. */
  async restoreTracks(signal: AbortSignal) {
    await Promise.all([loadTracks(), readDeviceId()])
    while (!signal.aborted) {
      await when(() => !this.session && trackSessions.items.some(isRecordedHere), { signal })
      await this.restore()
    }
  }

  /** Whether there was such a track. */
  private async restore(): Promise<boolean> {
    const track = await this.recorder.restore(lastSignOut())
    if (!track) return false
    this.heardAt = this.recorder.points.at(-1)?.sampledAt ?? 0
    this.clock.begin(Math.max(this.heardAt, track.pausedAt ?? 0))
    this.now = this.clock.now
    void tell(`已恢复未结束轨迹（${stateOf(track)}）`)
    return true
  }

  private tick() {
    this.now = this.clock.now
    this.isSilent = this.session?.status === 'recording' && this.source.isSilent
  }

  private watchRights() {
    const stops = [every(15_000, this.checkRights), onAppState(this.checkRights)]
    return () => {
      for (const stop of stops) stop()
      runInAction(() => {
        this.hint = undefined
      })
    }
  }

  /** Without the permission nothing comes any more, and the time would run on. */
  private async checkRights() {
    const [hint, lost] = await Promise.all([stabilityHint(), hasLostLocation()])
    if (this.session?.status !== 'recording') return
    runInAction(() => {
      this.hint = hint
    })
    if (lost && (await this.recorder.pause(this.clock.now)))
      onceInFront(() => showToast('定位权限已关闭，轨迹记录已暂停'))
  }

  /** The phone shows this from the start to the end, so it says nothing that changes. */
  private get notice() {
    const { startAt = this.clock.now, title = titleAt(startAt) } = this.session ?? {}
    return { title: `正在记录轨迹：${title}`, message: `${formatTrackTime(startAt)} 开始` }
  }
}

/** Where the user is, if the phone has just told. */
const positionNow = () => currentLocation.exactWithin(stillHere)

/** Milliseconds; from one position to the next it takes no longer, unless the phone is silent. */
const usualPause = 5000

/** Metres from which the user hears of it at the start. */
const poorAccuracy = 18

function every(milliseconds: number, run: () => unknown) {
  run()
  const timer = setInterval(run, milliseconds)
  return () => clearInterval(timer)
}

/** Begins whenever the condition comes true, and ends with it by what `begin` gives. */
function during(condition: () => boolean, begin: () => () => void) {
  let end = () => {}
  reaction(condition, isTrue => {
    if (isTrue) end = begin()
    else end()
  })
}

function notKept(error: unknown) {
  logError('[Track] 操作未能保存', error)
  showToast('轨迹未能保存，请检查手机存储空间后重试')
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

const stateOf = ({ status }: TrackSession) => (status === 'paused' ? '暂停中' : '记录中')

/** As soon as the user sees a page. */
async function tell(text: string) {
  await when(() => pageStack.path !== '/')
  showToast(text)
}

/** Without a new account, the former one was removed, and its track with it. */
const tellLeftBehind = () => session.signedIn && void showToastNext('轨迹记录已结束，保存在原来的账号中')

export const recording = new Recording()
