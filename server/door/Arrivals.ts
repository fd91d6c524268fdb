import type { Server } from 'node:net'
import { setImmediate } from 'node:timers/promises'

/** Milliseconds. */
const longestWait = 25

/**
 * Node lets in one connection each time round its loop, and answers those who are in meanwhile: who came last of a
 * thousand would wait for ten seconds. So all wait for a moment while new ones come, which takes next to no time.
 */
export class Arrivals {
  private count = 0
  private lettingIn?: Promise<void>

  constructor(server: Server) {
    server.on('connection', () => this.count++)
  }

  letIn = (): Promise<void> => {
    this.lettingIn ??= this.untilNobodyComes().finally(() => {
      this.lettingIn = undefined
    })
    return this.lettingIn
  }

  private async untilNobodyComes() {
    const end = performance.now() + longestWait
    for (let seen = -1; seen !== this.count && performance.now() < end; ) {
      seen = this.count
      await setImmediate()
    }
  }
}
