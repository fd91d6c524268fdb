import { fixFromPhone, type LocationFix } from '../../location/locationFix'
import { locationUpdates } from '../../location/locationService'
import { followInBackground, measuresInBackground } from '../../platform/backgroundLocation'
import { logWarning } from '../../platform/log'

interface Notice {
  title: string
  message: string
}

/** Milliseconds from one position to the next: fewer for a fast user, and where positions are inaccurate. */
export function intervalFor({ accuracy, speed }: Pick<LocationFix, 'accuracy' | 'speed'> = {}): number {
  if (!accuracy || !(accuracy > 0 && accuracy <= 36)) return 2200
  if (speed === undefined || !(speed >= 0.8)) return 3200
  return speed >= 6 ? 1400 : speed >= 2 ? 1800 : 2400
}

const leastPause = 12_000
const leastSilence = 18_000
const pauseAfterRepair = 45_000

/** The positions of a running recording, from the phone's service or, where that does not start, from within the app. */
export class FixSource {
  private stopMeasuring?: () => unknown
  /** One start or stop after the other: the phone has only one service. */
  private lastStep: Promise<unknown> = Promise.resolve()
  private interval = intervalFor()
  private changedAt = 0
  private heardAt = 0
  private repairedAt = 0
  /** Since when a position should have come. A browser says nothing at rest, but it answers a new question. */
  private dueSince?: number

  constructor(
    private readonly onFix: (fix: LocationFix) => void,
    /** What the phone shows in its notification. */
    private readonly notice: () => Notice,
    private readonly now = Date.now,
  ) {}

  /** Also begins anew, at the pace that fits this fix. */
  start(fix?: LocationFix) {
    return this.next(() => this.measure(fix))
  }

  stop() {
    this.dueSince = undefined
    return this.next(() => this.end())
  }

  /** Nothing has come for so long that nobody knows how good the signal is. */
  isSilent(now: number): boolean {
    return this.dueSince !== undefined && now - this.dueSince >= leastSilence
  }

  private next(step: () => Promise<void>): Promise<void> {
    const done = this.lastStep.then(step)
    this.lastStep = done.catch(() => undefined)
    return done
  }

  private async measure(fix?: LocationFix) {
    await this.end()
    this.interval = intervalFor(fix)
    this.changedAt = this.now()
    this.heardAt = this.now()
    this.dueSince ??= this.now()
    const { interval } = this
    const measured = (next: LocationFix) => {
      this.heardAt = this.now()
      this.dueSince = measuresInBackground ? this.now() : undefined
      this.onFix(next)
      this.adapt(next)
    }
    let heard = false
    const stop = followInBackground(
      { interval, ...this.notice() },
      position => {
        heard = true
        measured(fixFromPhone(position))
      },
      error => {
        if (heard || this.stopMeasuring !== stop) return
        logWarning('[Track] 后台定位未启动，改用前台定位', error)
        this.dueSince = 0
        void stop()
        this.stopMeasuring = locationUpdates(interval, measured)
      },
    )
    this.stopMeasuring = stop
  }

  private async end() {
    const stop = this.stopMeasuring
    this.stopMeasuring = undefined
    await stop?.()
  }

  /** Another pace needs a new start, which a phone allows only in front. A browser has its own pace. */
  private adapt(fix: LocationFix) {
    if (!measuresInBackground || document.hidden || this.now() - this.changedAt < leastPause) return
    if (intervalFor(fix) !== this.interval) void this.start(fix)
  }

  /** Starts a source anew that has fallen silent; true when it had. */
  async repair(): Promise<boolean> {
    const now = this.now()
    const silent = now - this.heardAt >= Math.max(leastSilence, 4 * this.interval)
    if (!this.stopMeasuring || !silent || now - this.repairedAt < pauseAfterRepair) return false
    logWarning(`[Track] 检测到采样断流，尝试自动恢复 | stallMs=${now - this.heardAt}`)
    this.repairedAt = now
    await this.start()
    return true
  }
}
