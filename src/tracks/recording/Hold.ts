/*
 * Fills progress while a press lasts, checking the clock every 40 ms, and calls the handler once
 * it is full. While that runs, ending blocks both a new press and letGo.
 */
import { runInAction } from 'mobx'
import { makeModel } from '../../base/model'

const holdTime = 1200

/** A press that must last before it does anything, and then does it once. */
export class Hold {
  /** From 0 to 1. */
  progress = 0
  ending = false
  private timer?: ReturnType<typeof setInterval>

  constructor(private readonly held: () => Promise<unknown>) {
    makeModel<this, 'held' | 'timer'>(this, { held: false, timer: false })
  }

  press() {
    if (this.ending || this.timer !== undefined) return
    const start = Date.now()
    this.timer = setInterval(() => this.grow((Date.now() - start) / holdTime), 40)
  }

  private grow(progress: number) {
    // After 600 ms this gives 0.5; a late tick may exceed 1 and is capped.
    this.progress = Math.min(1, progress)
    if (progress < 1) return
    this.ending = true
    clearInterval(this.timer)
    void this.held().finally(() =>
      runInAction(() => {
        // Must come before letGo, which does nothing while ending is true.
        this.ending = false
        this.letGo()
      }),
    )
  }

  letGo() {
    if (this.ending) return
    clearInterval(this.timer)
    this.timer = undefined
    this.progress = 0
  }
}
