import { wgs84 } from '../../base/coordinates'
import { normalizeHeading360 } from '../../base/numbers'
import { haversineMeters } from '../../common/distance'
import type { LocationFix } from '../../location/locationFix'
import { FixQualityFilter } from './FixQualityFilter'
import { longGap, type TrackSample } from './sampleRules'
import type { TrackRecorder } from './TrackRecorder'

export const sampleFrom = (fix: LocationFix, now = Date.now()): TrackSample => ({
  lat: fix.wgs84.lat,
  lon: fix.wgs84.lng,
  sampledAt: fix.timestamp ?? now,
  accuracyMeters: fix.accuracy ?? 999,
  speedMps: fix.speed,
  altitude: fix.altitude,
  heading: fix.heading === undefined ? undefined : normalizeHeading360(fix.heading),
})

/** Passes each fix through the filter to the recorder, one at a time. */
export class FixIntake {
  private busy = false
  private recent: LocationFix[] = []
  private filter!: FixQualityFilter

  constructor(
    private readonly recorder: TrackRecorder,
    private readonly now = Date.now,
  ) {
    this.begin()
  }

  /** The track begins, or goes on. */
  begin() {
    this.recent = []
    this.filter = new FixQualityFilter(this.now)
  }

  /** Whether the fix has become a point. What comes while the one before it is being stored is left out. */
  async add(fix: LocationFix): Promise<boolean> {
    const { timestamp = this.now() } = fix
    if (this.busy || !this.recorder.covers(timestamp)) return false
    // The first fix is often the worst, and must not keep out the good ones that follow.
    const isFirst = timestamp - (this.recent.at(-1)?.timestamp ?? 0) >= longGap
    if (isFirst) this.filter.forgetPlace()
    const onCourse = isOnCourse([...this.recent, fix])
    this.recent = [...this.recent.slice(-2), fix]
    if (!this.filter.judge(fix, onCourse)) return false
    this.busy = true
    let kept = false
    try {
      kept = await this.recorder.append({ ...sampleFrom(fix, this.now()), onCourse })
    } finally {
      this.filter.settle(kept)
      if (isFirst) this.filter.forgetPlace()
      this.busy = false
    }
    return kept
  }
}

/** Whether four fixes agree: the two in the middle lie about where they should between the first and the last. */
function isOnCourse(fixes: readonly LocationFix[]): boolean {
  const [first, last] = [fixes[0], fixes.at(-1)]
  if (fixes.length < 4 || !first?.timestamp || !last?.timestamp) return false
  const duration = last.timestamp - first.timestamp
  if (duration <= 0 || duration > longGap) return false
  const allowed = Math.max(15, haversineMeters(first.wgs84, last.wgs84) / 4)
  return fixes.slice(1, -1).every(({ wgs84: place, timestamp = 0 }) => {
    const part = (timestamp - first.timestamp!) / duration
    const between = (a: number, b: number) => a + (b - a) * part
    const expected = wgs84(between(first.wgs84.lat, last.wgs84.lat), between(first.wgs84.lng, last.wgs84.lng))
    return haversineMeters(place, expected) <= allowed
  })
}
