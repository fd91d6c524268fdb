import type { Feature, Position as Pair } from 'geojson'
import { compareShallow, computed, reaction } from 'mobx'
import { makeModel } from '../../base/model'
import { currentLocation } from '../../location/currentLocation'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay, MapWork } from '../../map/mapOverlay'
import { haversineMeters } from '../../shared/distance'
import { recording } from '../recording/recording'
import { FollowingCamera } from './FollowingCamera'
import { liveTrackLayers } from './liveTrackLayers'
import { type Line, settledLength, simplifyTrack, smoothLine, TrackLine } from './trackLine'

/** The track that is being recorded, as it grows, and the panel that starts and ends it. */
export class LiveTrack implements MapOverlay {
  readonly camera: FollowingCamera
  /** The panel is open and waits for the start. */
  private asked = false
  /** How many points of the growing line count as settled. */
  private settled = 0
  private readonly drawn = new TrackLine()

  constructor(private readonly home: HomeMap) {
    const { life, map } = home
    this.camera = new FollowingCamera(home)
    makeModel<this, 'home' | 'finished' | 'head'>(this, {
      home: false,
      finished: computed({ equals: compareShallow }),
      head: computed({ equals: sameLine }),
    })
    life.onEnd(reaction(() => this.line.length, this.settle, { fireImmediately: true }))
    life.onEnd(reaction(() => recording.session?.id, this.close))
    map.draw('track-live-static-source', 'wgs84', () => this.settledLines.flatMap(lineFeature))
    map.draw('track-live-dynamic-source', 'wgs84', () => {
      const end = this.tail.at(-1)
      return end ? [...lineFeature(smoothLine(this.tail)), dotFeature(end)] : []
    })
  }

  get layers(): MapLayer[] {
    return recording.session ? liveTrackLayers : []
  }

  get work(): MapWork | undefined {
    const { returnToUser: locate, lookAway } = this.camera
    if (recording.session) return { mode: 'recording', locate, lookAway }
    return this.isAsked ? { mode: 'browsing', leave: this.close } : undefined
  }

  /** Gives way while the user measures. */
  get panelOpen(): boolean {
    const { mode } = this.home
    return mode === 'recording' || (mode === 'browsing' && this.isAsked)
  }

  /** The track goes on beside something else. */
  get isAside(): boolean {
    return recording.session !== undefined && this.home.mode === 'measuring'
  }

  private get isAsked(): boolean {
    return this.asked || recording.awaited !== undefined
  }

  /** While a track is being recorded the panel is there already, and the user wants to see himself. */
  open() {
    if (recording.session) this.camera.returnToUser()
    else this.asked = true
  }

  close() {
    this.asked = false
    recording.cancel()
  }

  /** The user has looked away from where he is. */
  get away(): boolean {
    if (this.camera.wandering) return true
    const { fix } = currentLocation
    if (recording.session?.status !== 'paused' || !fix || fix.isIpLocation) return false
    return haversineMeters(fix.gcj02, this.home.map.camera.center) > 20
  }

  private get lines(): readonly Line[] {
    return recording.session ? this.drawn.through(recording.recorder.points) : noLine
  }

  /** Those before the last pause. */
  private get finished(): readonly Line[] {
    return this.lines.slice(0, -1)
  }

  /** The one that grows. */
  private get line(): Line {
    return this.lines.at(-1) ?? noLine
  }

  private get head(): Line {
    return this.line.slice(0, this.settled)
  }

  private get settledLines(): readonly Line[] {
    return [...this.finished, this.head].map(line => smoothLine(simplifyTrack(line)))
  }

  /** From the settled part on to where the user is. */
  private get tail(): Line {
    const { here } = recording.recorder
    const tail = this.line.slice(Math.max(0, this.settled - 1))
    return here && tail.length > 0 ? [...tail, [here.lon, here.lat]] : tail
  }

  private settle(length: number) {
    this.settled = settledLength(length, this.settled)
  }
}

const noLine: readonly never[] = []

/** The settled part only ever grows at its end. */
const sameLine = (a: Line, b: Line) =>
  a.length === b.length && samePlace(a[0], b[0]) && samePlace(a.at(-1), b.at(-1))

const samePlace = (a: Pair | undefined, b: Pair | undefined) => a?.[0] === b?.[0] && a?.[1] === b?.[1]

const lineFeature = (line: Line): Feature[] =>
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
