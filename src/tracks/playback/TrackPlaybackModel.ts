/*
 * Loads a track's session and points, runs a clock over them and works out what the screen shows
 * at the clock's progress. Progress counts points and not time: it becomes a fractional index, and
 * position, distance and times are interpolated between the two points around it. Dragging the
 * slider and opening the poster both pause the clock and remember whether it was playing. The
 * replay begins by itself after the first load; after points are fetched from the cloud it is
 * begun by hand.
 */
import { when } from 'mobx'
import { type Wgs84, wgs84 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { clamp } from '../../base/numbers'
import { LoadState } from '../../common/loading/LoadState'
import { OneAtATime } from '../../common/loading/OneAtATime'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { averageSpeed } from '../../objects/tracks/averageSpeed'
import { fetchMissingPoints } from '../../objects/tracks/missingPoints'
import { endOf, type TrackSession } from '../../objects/tracks/trackSession'
import { loadTrackPoints, loadTracks, trackSessions } from '../../objects/tracks/trackStore'
import { onAppState } from '../../platform/appState'
import { SyncRun } from '../../sync/SyncRun'
import { preparePlayback, type TrackPlayback } from './playbackData'
import type { PlaybackStop } from './playbackStops'
import { ReplayClock } from './ReplayClock'

/** Replays a recorded track: where the user was at a moment of it, and how far along. */
export class TrackPlaybackModel {
  /**
   * Empty when the session isn't found. With a session there is a playback too, though perhaps
   * with too few points.
   */
  readonly track: LoadState<{ session?: TrackSession; playback?: TrackPlayback }>
  readonly clock: ReplayClock
  readonly fetching = new OneAtATime()
  compactPanel = false
  /** The poster is open; the replay waits. */
  poster?: { wasPlaying: boolean }
  /**
   * Present from the first move of a drag until its end.
   */
  private scrub?: { wasPlaying: boolean }

  constructor(
    private readonly life: PageLife,
    sessionId: string,
  ) {
    this.track = new LoadState(life, () => loadTrackPlayback(sessionId))
    this.clock = new ReplayClock(life, () => showToast('轨迹回放完成'))
    makeModel<this, 'scrub' | 'life'>(this, { scrub: false, life: false })
    // This fires once, for the first successful load, even if failed ones came before. A later
    // load has to call begin itself.
    life.onEnd(
      when(
        () => this.track.status === 'loaded',
        () => this.begin(),
      ),
    )
    // Coming back to the front doesn't start the replay again.
    life.onEnd(onAppState(inFront => !inFront && this.clock.pause()))
  }

  get session(): TrackSession | undefined {
    return this.track.value?.session
  }

  get playback(): TrackPlayback | undefined {
    return this.track.value?.playback
  }

  get canPlay(): boolean {
    return this.playback !== undefined && this.playback.points.length >= 2
  }

  /** They are still in the cloud. */
  get lacksPoints(): boolean {
    return !this.canPlay && (this.session?.pointCount ?? 0) >= 2
  }

  private begin() {
    // When the points are still in the cloud this does nothing, as the page then offers to fetch
    // them.
    if (this.canPlay) this.clock.begin(this.playback!.durationMs)
    else if (!this.lacksPoints) showToast('轨迹点不足，无法回放')
  }

  async fetchPoints() {
    await this.fetching.run(async () => {
      const run = new SyncRun(new AbortController().signal)
      await loadTracks()
      // A thrown error joins the run's failures, so that the track is still loaded anew and the
      // message can be shown below.
      await fetchMissingPoints(run, [this.session!]).catch(error => run.failures.set('', error.message))
      if (!this.life.open) return
      await this.track.renew()
      if (this.canPlay) this.begin()
      else showToast([...run.failures.values()][0] ?? '云端也没有这条轨迹的路线')
    })
  }

  togglePlayback() {
    // At the end, starting alone would finish again with the next tick, so the replay goes back to
    // 0 first.
    if (this.clock.playing) this.clock.pause()
    else if (this.clock.progress >= 1) this.replayTrack()
    else this.clock.start()
  }

  replayTrack() {
    this.clock.seek(0)
    this.clock.start()
  }

  /** The slider moves; the replay waits until the finger has left it. */
  scrubPlayback(progress: number) {
    // Set by the first move alone. By the second the clock is paused, and the replay would never
    // go on.
    this.scrub ??= { wasPlaying: this.clock.playing }
    // Pausing moves a playing clock on once more, so the seek has to come after it.
    this.clock.pause()
    this.clock.seek(progress)
  }

  endPlaybackScrub(progress: number) {
    // Takes the last value, and also works if no move came before.
    this.scrubPlayback(progress)
    if (this.scrub?.wasPlaying) this.clock.start()
    this.scrub = undefined
  }

  collapseControlPanel() {
    this.compactPanel = true
  }

  expandControlPanel() {
    this.compactPanel = false
  }

  openPoster() {
    this.poster = { wasPlaying: this.clock.playing }
    this.clock.pause()
  }

  closePoster(result?: 'saved' | 'sent') {
    if (result === 'saved') showToast('轨迹海报已保存到相册')
    // Pausing for the poster can itself bring the clock to its end; then there is nothing left to
    // go on with.
    if (this.poster?.wasPlaying && this.clock.progress < 1) this.clock.start()
    this.poster = undefined
  }

  /** In points from the first, with the part of the way to the next one. */
  private get reached(): number {
    // With 101 points, a progress of 0.255 gives 25.5: half-way from the point at index 25 to the
    // next.
    return this.clock.progress * Math.max(0, (this.playback?.points.length ?? 0) - 1)
  }

  /** What points have each, at the place that is reached. */
  private between(valueAt: (index: number) => number | undefined): number {
    const index = Math.floor(this.reached)
    const from = valueAt(index) ?? 0
    // At 25.5, values of 100 and 110 give 105. The last point has no next one, so its own value
    // stands.
    return from + ((valueAt(index + 1) ?? from) - from) * (this.reached - index)
  }

  get position(): Wgs84 {
    const points = this.playback?.points ?? []
    return wgs84(
      this.between(index => points[index]?.position.lat),
      this.between(index => points[index]?.position.lng),
    )
  }

  get reachedStops(): readonly PlaybackStop[] {
    return (this.playback?.stops ?? []).filter(stop => stop.pointIndex <= this.reached)
  }

  /** Metres; at the end those of the track itself. */
  get distanceMeters(): number {
    const distances = this.playback?.distances ?? []
    const total = this.session?.distanceMeters ?? 0
    if (total > 0 && this.clock.progress >= 1) return total
    const metres = this.between(index => distances[index])
    const measured = distances.at(-1) ?? 0
    // Stretches the measured way to the session's length, so that the figure doesn't jump at the
    // end: 1000 of 2000 measured metres show as 1172.5 if the session has 2345.
    return total > 0 && measured > 0 ? Math.min(total, (metres * total) / measured) : metres
  }

  /** What the clock showed when the user was there. */
  get time(): number {
    if (!this.session) return Date.now()
    const end = endOf(this.session)
    const sampledAt = this.between(index => this.playback?.points[index]?.sampledAt)
    return this.clock.progress >= 1 ? end : clamp(sampledAt, this.session.startAt, end)
  }

  /** Milliseconds of the recorded time. */
  get elapsedMs(): number {
    if (!this.session) return 0
    const { startAt, activeDurationMs } = this.session
    // Without a stored active duration the whole span from start to end counts.
    const whole = activeDurationMs || endOf(this.session) - startAt
    const reached = this.between(index => this.playback?.times[index])
    return this.clock.progress >= 1 ? whole : clamp(reached, 0, whole)
  }

  /** Metres a second, over the way so far. */
  get speed(): number {
    return averageSpeed(this.distanceMeters, this.elapsedMs)
  }
}

async function loadTrackPlayback(sessionId: string) {
  // Sessions have to be loaded before one can be looked up.
  const [points] = await Promise.all([loadTrackPoints(sessionId), trackSessions.load()])
  const session = trackSessions.findLive(sessionId)
  return session ? { session, playback: preparePlayback(session, points) } : {}
}
