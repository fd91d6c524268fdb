import { minuteMs } from '../../base/chinaTime'
import { showToast } from '../../common/popups/toast'
import { currentLocation } from '../../location/currentLocation'
import type { LocationFix } from '../../location/locationFix'
import { shareMove } from '../../location/shareLocation'
import { onAppState } from '../../platform/appState'
import { keepScreenOn, measuresInBackground } from '../../platform/backgroundLocation'
import { logError } from '../../platform/log'
import { formatDistance, formatDuration } from '../trackFormat'
import { FixIntake } from './FixIntake'
import { FixSource } from './FixSource'
import type { TrackRecorder } from './TrackRecorder'

const noticePause = minuteMs

/** Gives the recorder positions while a track is being recorded, and restarts their source when none come. */
export class RecorderFeed {
  private readonly intake: FixIntake
  private readonly source: FixSource
  private toldAt = 0

  constructor(private readonly recorder: TrackRecorder) {
    this.intake = new FixIntake(recorder)
    this.source = new FixSource(
      fix => this.receive(fix),
      () => this.notice,
    )
  }

  /** Until the given function is called. */
  start(): () => void {
    this.intake.begin()
    void this.source.start(currentLocation.fix)
    const timer = setInterval(() => this.repair(), 1000)
    // How often to measure depends on the speed, which may have changed while the app was left.
    const stopWatching = onAppState(inFront => inFront && void this.source.start(currentLocation.fix))
    const letScreenSleep = measuresInBackground ? undefined : keepScreenOn()
    return () => {
      clearInterval(timer)
      stopWatching()
      letScreenSleep?.()
      void this.source.stop()
    }
  }

  isSilent(now: number): boolean {
    return this.source.isSilent(now)
  }

  async receive(fix: LocationFix) {
    shareMove(fix)
    await this.intake.add(fix).catch(error => {
      logError('[Track] 轨迹点未能保存', error)
      this.tell('手机存储空间不足，轨迹暂时无法保存')
    })
  }

  private async repair() {
    const repaired = await this.source.repair()
    // A browser is silent while nothing moves.
    if (repaired && measuresInBackground) this.tell('检测到定位短暂中断，已自动尝试恢复')
  }

  private tell(text: string) {
    if (Date.now() - this.toldAt < noticePause) return
    this.toldAt = Date.now()
    showToast(text)
  }

  /** A phone shows this as long as it measures. */
  private get notice() {
    const { session } = this.recorder
    const duration = formatDuration(this.recorder.activeAt(Date.now()))
    return {
      title: `正在记录轨迹：${session?.title ?? ''}`,
      message: `里程 ${formatDistance(session?.distanceMeters ?? 0)} · 时长 ${duration}`,
    }
  }
}
