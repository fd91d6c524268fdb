import { observableRef, reaction } from 'mobx'
import { makeModel } from '../../base/model'
import { baseMaps } from '../../map/BaseMaps'
import type { HomeMap, MapOverlay, MapWork } from '../../map/mapOverlay'
import { isSatelliteSource, type MapSource } from '../../shared/mapSource'
import { keepRegionFresh } from '../regionRefresh'
import { fetchHistoryFrames, type HistoryFrame } from './historyFrame'

/** Milliseconds for each picture while they play. */
const stepTime = 3000

/** The zooms at which old pictures are offered: they show a town or a bay, no country and no single house. */
const zooms = { from: 12, below: 17 }

/** Earlier pictures of the place in view: the user chooses one, or watches them one after the other. */
export class HistoryImagery implements MapOverlay {
  readonly layers = []
  /** What there is of the place, the oldest first. */
  frames: readonly HistoryFrame[] = []
  /** Of the picture that is shown; `frames.length` stands for the map of today. */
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

  /** Not while another tool has the map: a recording moves it for hours, and each new region would be asked for. */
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

  /** Whether the chosen picture has still to come; until then the one before stays. */
  get loading(): boolean {
    return this.tiles?.name !== this.home.map.settledTiles.history?.name
  }

  get work(): MapWork | undefined {
    return this.opened ? { mode: 'history', leave: this.leave } : undefined
  }

  togglePlayback() {
    if (this.playing) return this.pause()
    this.opened = true
    this.playing = true
    this.advance()
    // A picture that is still loading gets more time.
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

  /** After the map of today comes the oldest picture again. */
  private advance() {
    this.index = this.index >= this.frames.length ? 0 : this.index + 1
  }

  /** The map shows satellite images, which alone compare with old ones, at a zoom that suits these. */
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
