import { makeModel } from '../../base/model'
import { clamp } from '../../base/numbers'
import type { PageLife } from '../../common/PageLife'

const tick = 40

/** How far a replay has come. It follows the phone's clock, so that a late tick does not slow it down. */
export class ReplayClock {
  playing = false
  /** How many times faster than usual. */
  speedFactor = 1
  /** Milliseconds of the replay that are over. */
  elapsedMs = 0
  /** Of the whole replay. */
  totalMs = 1
  /** When it was started last, and how far it had come then. */
  private from = { elapsedMs: 0, time: 0 }
  private ticker?: ReturnType<typeof setInterval>

  constructor(
    life: PageLife,
    private readonly finished: () => void,
  ) {
    makeModel<this, 'finished' | 'from' | 'ticker'>(this, { finished: false, from: false, ticker: false })
    life.onEnd(() => clearInterval(this.ticker))
  }

  /** From 0 to 1. */
  get progress(): number {
    return this.elapsedMs / this.totalMs
  }

  begin(totalMs: number) {
    this.totalMs = totalMs
    this.seek(0)
    this.start()
  }

  /** Goes on from where it is. */
  start() {
    clearInterval(this.ticker)
    this.setOut()
    this.playing = true
    this.ticker = setInterval(this.advance, tick)
  }

  pause() {
    if (this.playing) this.advance()
    this.playing = false
    clearInterval(this.ticker)
  }

  seek(progress: number) {
    this.elapsedMs = clamp(progress, 0, 1) * this.totalMs
    this.setOut()
  }

  setReplaySpeed(factor: number) {
    if (this.playing) this.advance()
    this.setOut()
    this.speedFactor = factor
  }

  advance() {
    const passed = (Date.now() - this.from.time) * this.speedFactor
    this.elapsedMs = clamp(this.from.elapsedMs + passed, 0, this.totalMs)
    if (!this.playing || this.elapsedMs < this.totalMs) return
    this.playing = false
    clearInterval(this.ticker)
    this.finished()
  }

  private setOut() {
    this.from = { elapsedMs: this.elapsedMs, time: Date.now() }
  }
}
