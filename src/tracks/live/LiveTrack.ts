import type { Feature, Position as Pair } from 'geojson'
import { computed, observableRef, reaction, runInAction } from 'mobx'
import { makeModel } from '../../base/model'
import { haversineMeters } from '../../common/distance'
import { currentLocation } from '../../location/currentLocation'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay, MapWork } from '../../map/mapOverlay'
import { recording } from '../recording/recording'
import { FollowingCamera } from './FollowingCamera'
import { liveTrackLayers } from './liveTrackLayers'
import { settledLength, simplifyTrack, smoothLine, TrackLine } from './trackLine'

/** The track that is being recorded, as it grows, and the panel that starts and ends it. */
export class LiveTrack implements MapOverlay {
  readonly camera: FollowingCamera
  /** The panel is open and waits for the start. */
  private asked = false
  /** How many points of the line count as settled. */
  private settled = 0
  /** Where the line's end is on its way to the newest point. */
  private tip?: Pair = undefined
  private glides = 0
  private readonly drawn = new TrackLine()

  constructor(private readonly home: HomeMap) {
    const { life, map } = home
    this.camera = new FollowingCamera(home)
    makeModel<this, 'home' | 'glides' | 'tip' | 'head'>(this, {
      home: false,
      glides: false,
      tip: observableRef,
      head: computed({ equals: sameLine }),
    })
    life.onEnd(reaction(() => this.line, this.grow, { fireImmediately: true }))
    life.onEnd(reaction(() => recording.session?.id, this.close))
    map.draw('track-live-static-source', 'wgs84', () => lineFeature(this.settledLine))
    map.draw('track-live-dynamic-source', 'wgs84', () => {
      const end = this.tip ?? this.line.at(-1)
      return end ? [...lineFeature(smoothLine([...this.tail, end])), dotFeature(end)] : []
    })
  }

  get layers(): MapLayer[] {
    return recording.session ? liveTrackLayers : []
  }

  get work(): MapWork | undefined {
    const { returnToUser: locate, lookAway } = this.camera
    if (recording.session) return { mode: 'recording', locate, lookAway }
    return this.asked ? { mode: 'browsing', leave: this.close } : undefined
  }

  /** Gives way while the user measures. */
  get panelOpen(): boolean {
    const { mode } = this.home
    return mode === 'recording' || (mode === 'browsing' && this.asked)
  }

  /** While a track is being recorded the panel is there already, and the user wants to see himself. */
  open() {
    if (recording.session) this.camera.returnToUser()
    else this.asked = true
  }

  close() {
    this.asked = false
  }

  /** The user has looked away from where he is. */
  get away(): boolean {
    if (this.camera.wandering) return true
    const { fix } = currentLocation
    if (recording.session?.status !== 'paused' || !fix || fix.isIpLocation) return false
    return haversineMeters(fix.gcj02, this.home.map.camera.center) > 20
  }

  private get line(): readonly Pair[] {
    return recording.session ? this.drawn.through(recording.recorder.points) : noLine
  }

  private get head(): readonly Pair[] {
    return this.line.slice(0, this.settled)
  }

  private get settledLine(): readonly Pair[] {
    return smoothLine(simplifyTrack(this.head))
  }

  /** From the settled part on, without the end. */
  private get tail(): readonly Pair[] {
    return this.line.slice(Math.max(0, this.settled - 1), -1)
  }

  private grow(line: readonly Pair[], before: readonly Pair[] = []) {
    this.settled = settledLength(line.length, this.settled)
    const from = before.at(-1)
    if (from && before.length > 1 && line.length === before.length + 1) this.glide(from, line.at(-1)!)
    else this.endGlide()
  }

  /** The end moves on smoothly, as its user does. */
  private glide(from: Pair, to: Pair) {
    const glide = ++this.glides
    const start = performance.now()
    this.tip = from
    const move = (now: number) => {
      if (glide !== this.glides || !this.home.life.open) return
      const left = Math.max(0, 1 - (now - start) / glideTime)
      if (left === 0) return this.endGlide()
      this.tip = to.map((end, axis) => end - (end - from[axis]!) * left ** 3)
      requestAnimationFrame(draw)
    }
    const draw = (now: number) => runInAction(() => move(now))
    requestAnimationFrame(draw)
  }

  private endGlide() {
    this.glides++
    this.tip = undefined
  }
}

const glideTime = 420
const noLine: readonly Pair[] = []

/** The settled part only ever grows at its end. */
const sameLine = (a: readonly Pair[], b: readonly Pair[]) =>
  a.length === b.length && samePlace(a[0], b[0]) && samePlace(a.at(-1), b.at(-1))

const samePlace = (a: Pair | undefined, b: Pair | undefined) => a?.[0] === b?.[0] && a?.[1] === b?.[1]

const lineFeature = (line: readonly Pair[]): Feature[] =>
  line.length < 2
    ? []
    : [
        {
          type: 'Feature',
          properties: { kind: 'line' },
          geometry: { type: 'LineString', coordinates: [...line] },
        },
      ]

const dotFeature = (place: Pair): Feature => ({
  type: 'Feature',
  properties: { kind: 'current' },
  geometry: { type: 'Point', coordinates: place },
})
