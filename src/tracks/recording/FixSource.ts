import { inTurn } from '../../base/inTurn'
import { showToast } from '../../common/popups/toast'
import { fixFromPhone, type LocationFix } from '../../location/locationFix'
import { locationUpdates } from '../../location/locationService'
import { onAppState } from '../../platform/appState'
import { followInBackground, keepScreenOn, measuresInBackground } from '../../platform/backgroundLocation'
import { logWarning } from '../../platform/log'

interface Notice {
  title: string
  message: string
}

/** Milliseconds from one position to the next: enough for a fast boat. What says nothing new is left out later. */
const interval = 1400
/** Milliseconds without a position after which nobody knows how good the signal is. */
const leastSilence = 18_000
/** A phone asks its satellites anew by itself after a minute. */
const patience = measuresInBackground ? 120_000 : leastSilence
const pauseAfterRepair = 45_000

/**
 * The positions of a running recording. A phone's service measures them from the first start to the end, as Android
 * starts none from the background: whoever ends it there, be it for a moment, loses the rest of the way.
 */
export class FixSource {
  private stopMeasuring?: () => unknown
  /** The phone has only one service. */
  private readonly next = inTurn()
  /** The service hasn't started. Positions come only while the app is in front. */
  private isMakeshift = false
  /** By what counts the milliseconds since the start, which nobody can set. */
  private heardAt = Number.NEGATIVE_INFINITY
  private repairedAt = Number.NEGATIVE_INFINITY
  /** Since when a position should have come. A browser says nothing at rest, but it answers a new question. */
  private dueSince?: number

  constructor(
    private readonly take: (fix: LocationFix) => void,
    /** What the phone shows in its notification, from the start to the end. */
    private readonly notice: () => Notice,
  ) {}

  /** Until the given function is called. */
  follow(): () => void {
    void this.start()
    const timer = setInterval(() => this.repair(), 1000)
    const stopWatching = onAppState(inFront => inFront && this.ask())
    const letScreenSleep = measuresInBackground ? undefined : keepScreenOn()
    return () => {
      clearInterval(timer)
      stopWatching()
      letScreenSleep?.()
      this.dueSince = undefined
      void this.next(() => this.end())
    }
  }

  /** For a position that is wanted now. A phone that measures in the background tells it by itself. */
  ask() {
    if (!measuresInBackground) void this.start()
  }

  get isSilent(): boolean {
    return this.dueSince !== undefined && performance.now() - this.dueSince >= leastSilence
  }

  private start() {
    return this.next(() => this.measure())
  }

  private async measure() {
    await this.end()
    this.heardAt = performance.now()
    this.dueSince ??= performance.now()
    this.isMakeshift = false
    let heard = false
    const stop = followInBackground(
      { interval, ...this.notice() },
      position => {
        heard = true
        this.measured(fixFromPhone(position))
      },
      error => {
        if (heard || this.stopMeasuring !== stop) return
        logWarning('[Track] 后台定位未启动，改用前台定位', error)
        this.isMakeshift = true
        this.dueSince = Number.NEGATIVE_INFINITY
        void stop()
        this.stopMeasuring = locationUpdates(interval, fix => this.measured(fix))
      },
    )
    this.stopMeasuring = stop
  }

  private async end() {
    const stop = this.stopMeasuring
    this.stopMeasuring = undefined
    await stop?.()
  }

  private measured(fix: LocationFix) {
    this.heardAt = performance.now()
    this.dueSince = measuresInBackground ? this.heardAt : undefined
    this.take(fix)
  }

  /** Starts anew what has fallen silent, or has not started; a phone allows it only in front. */
  private async repair() {
    const now = performance.now()
    const isSilent = now - this.heardAt >= patience
    if (!this.stopMeasuring || !(isSilent || this.isMakeshift)) return
    if (now - this.repairedAt < pauseAfterRepair || (measuresInBackground && document.hidden)) return
    logWarning(`[Track] 检测到采样断流，尝试自动恢复 | stallMs=${now - this.heardAt}`)
    this.repairedAt = now
    await this.start()
    // A browser is silent while nothing moves.
    if (isSilent && measuresInBackground) showToast('检测到定位短暂中断，已自动尝试恢复')
  }
}
