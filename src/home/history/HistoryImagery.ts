import { observableRef, reaction } from 'mobx'
import { makeModel } from '../../base/model'
import { baseMaps } from '../../map/BaseMaps'
import type { HomeMap, MapOverlay, MapWork } from '../../map/mapOverlay'
import { isSatelliteSource, type MapSource } from '../../map/mapSource'
import { keepRegionFresh } from '../regionRefresh'
import { fetchHistoryFrames, type HistoryFrame } from './historyFrame'

/** How long each picture stands. */
const stepTime = 3000

/** Old pictures show a town or a bay, neither a country nor a single house. */
const zooms = { from: 12, below: 17 }

/** Earlier pictures of the place in view: the user leafs through them, or watches one after the other. */
export class HistoryImagery implements MapOverlay {
  readonly layers = []
  /** What there is of the place, the oldest first. */
  frames: readonly HistoryFrame[] = []
  /** Which one is shown; their number stands for the map of today. */
  index = 0
  opened = false
  playing = false
  private timer?: ReturnType<typeof setInterval>

  constructor(private readonly home: HomeMap) {
    makeModel<this, 'home' | 'timer'>(this, {
      home: false,
      layers: false,
      frames: observableRef,
      timer: false,
    })
    const { life, map } = home
    const pictures = {
      layers: [],
      get basis() {
        return map.system
      },
      refresh: async (_: unknown, signal: AbortSignal) =>
        this.learn(await fetchHistoryFrames(map.camera.center, map.system, signal)),
    }
    keepRegionFresh(life, map, pictures, () => this.free)
    life.onEnd(
      reaction(
        () => this.available,
        available => available || this.leave(),
      ),
    )
    life.onEnd(this.pause)
  }

  private get available(): boolean {
    return this.free && this.frames.length > 0
  }

  /** Whoever else takes the map over ends it: a recording leads the camera on for hours, with a new region each time. */
  private get free(): boolean {
    const { work } = this.home
    return this.inReach && (!work || work.mode === 'history')
  }

  get offered(): boolean {
    return this.available && !this.opened
  }

  get tiles(): MapSource | undefined {
    const frame = this.opened ? this.frames[this.index] : undefined
    const { base } = baseMaps
    return frame && base && { ...base, ...frame, name: frame.date }
  }

  get work(): MapWork | undefined {
    return this.opened ? { mode: 'history', leave: this.leave } : undefined
  }

  togglePlayback() {
    if (this.playing) return this.pause()
    this.opened = true
    this.playing = true
    this.advance()
    // One that is still on its way gets more time.
    this.timer = setInterval(() => this.home.map.drawn && this.advance(), stepTime)
  }

  show(index: number) {
    this.pause()
    this.index = index
  }

  leave() {
    this.pause()
    this.opened = false
    this.index = this.frames.length
  }

  private pause() {
    clearInterval(this.timer)
    this.playing = false
  }

  /** After the map of today they begin anew. */
  private advance() {
    this.index = this.index >= this.frames.length ? 0 : this.index + 1
  }

  /** Over a drawn map nothing could be compared. */
  private get inReach(): boolean {
    const { region } = this.home.map
    const { base } = baseMaps
    return (
      region !== undefined &&
      region.zoom >= zooms.from &&
      region.zoom < zooms.below &&
      base !== undefined &&
      isSatelliteSource(base)
    )
  }

  private learn(frames: readonly HistoryFrame[]) {
    const shown = this.frames[this.index]?.id
    const again = frames.findIndex(({ id }) => id === shown)
    this.frames = frames
    this.index = again < 0 ? frames.length : again
  }
}
