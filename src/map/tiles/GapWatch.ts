import type { Map as Engine } from 'maplibre-gl'
import { lacksTiles } from '../engineInsides'
import { hasGaps } from './gaps'

/** Milliseconds between two looks for gaps, and for which tiles may be late before the ground shows in their place. */
const pause = 100
/** Milliseconds for which a map at rest may have gaps without a word. */
const patience = 1000

/** Tiles are `late`, still `coming` after a while, or `refused`: the server answers without them. */
export type Gap = 'late' | 'coming' | 'refused'

/** Notices when parts of the view have no tile, or one so coarse that land may pass for water. */
export class GapWatch {
  gap?: Gap
  private source?: string
  /** When the gaps began, and when the map last moved. */
  private since?: number
  private movedAt = 0
  private lookedAt = Number.NEGATIVE_INFINITY
  private timer?: ReturnType<typeof setTimeout>

  /** Called for every frame. What the ground has is known, too. */
  look(engine: Engine, source: string, ground: string) {
    const now = performance.now()
    if (source !== this.source) this.end()
    this.source = source
    if (engine.isMoving()) this.movedAt = now
    if (!lacksTiles(engine, source)) return this.end()
    if (now - this.lookedAt < pause) return this.lookAgain(engine, pause)
    this.lookedAt = now
    if (!hasGaps(engine, source)) return this.end()
    this.since ??= now
    const isComing = !engine.isSourceLoaded(source)
    const isOld = now - Math.max(this.since, this.movedAt) >= patience
    if (isOld) this.gap = hasGaps(engine, source, ground) ? (isComing ? 'coming' : 'refused') : 'late'
    else if (now - this.since >= pause) this.gap ??= 'late'
    if (isComing || !isOld) this.lookAgain(engine, isOld ? patience : pause)
  }

  private end() {
    this.gap = undefined
    this.since = undefined
  }

  /** A map at rest draws no frame by itself. */
  private lookAgain(engine: Engine, delay: number) {
    this.timer ??= setTimeout(() => {
      this.timer = undefined
      engine.triggerRepaint()
    }, delay)
  }
}
