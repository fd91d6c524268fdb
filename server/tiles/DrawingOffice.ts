import { availableParallelism } from 'node:os'
import { Worker } from 'node:worker_threads'
import type { TileOrder } from './worker'

interface Job {
  order: TileOrder
  done: (picture: Buffer) => void
  failed: (error: Error) => void
}

/** A drawing needs a third of this; without a limit the garbage of reading the world would stay for long. */
const resourceLimits = { maxOldGenerationSizeMb: 96, maxYoungGenerationSizeMb: 16 }

/** Draws tiles beside the server's own work, in a few threads. */
export class DrawingOffice {
  private readonly most = Math.max(1, Math.min(4, availableParallelism() - 1))
  /** With what each thread has to draw; nothing while it gets ready or has no work. */
  private readonly threads = new Map<Worker, Job | undefined>()
  private readonly idle: Worker[] = []
  /** The last one ordered is drawn first: it is the one that somebody looks at now. */
  private readonly waiting: Job[] = []

  /** Reading the world takes a thread a second or two: one does so before somebody waits for a tile. */
  prepare() {
    if (this.threads.size === 0) this.hire()
  }

  draw(order: TileOrder): Promise<Buffer> {
    return new Promise((done, failed) => {
      this.waiting.push({ order, done, failed })
      if (this.idle.length === 0 && this.threads.size < this.most) this.hire()
      this.assign()
    })
  }

  async close() {
    await Promise.all([...this.threads.keys()].map(thread => thread.terminate()))
  }

  private hire() {
    const thread = new Worker(new URL('./thread.mjs', import.meta.url), { resourceLimits })
    thread.unref()
    this.threads.set(thread, undefined)
    // The first message says that it is ready, each other one brings a picture.
    thread.on('message', (picture?: Uint8Array) => {
      if (picture) {
        const { buffer, byteOffset, byteLength } = picture
        this.threads.get(thread)?.done(Buffer.from(buffer, byteOffset, byteLength))
      }
      this.threads.set(thread, undefined)
      this.idle.push(thread)
      this.assign()
    })
    thread.on('error', error => this.lose(thread, error))
    thread.on('exit', () => this.lose(thread, new Error('The drawing was broken off')))
  }

  /** Its tile cannot be drawn; without any thread left nobody would draw the waiting ones either. */
  private lose(thread: Worker, error: Error) {
    this.threads.get(thread)?.failed(error)
    this.threads.delete(thread)
    if (this.threads.size === 0) for (const job of this.waiting.splice(0)) job.failed(error)
  }

  private assign() {
    while (this.idle.length > 0 && this.waiting.length > 0) {
      const thread = this.idle.pop()!
      if (!this.threads.has(thread)) continue // It has ended while it had no work.
      const job = this.waiting.pop()!
      this.threads.set(thread, job)
      thread.postMessage(job.order)
    }
  }
}
