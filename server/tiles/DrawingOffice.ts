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
  private readonly idle: Worker[] = []
  private readonly all = new Map<Worker, Job | undefined>()
  /** The last one ordered is drawn first: it is the one that somebody looks at now. */
  private readonly waiting: Job[] = []

  /** Reading the world takes a thread a second or two: better before somebody waits for a tile. */
  prepare() {
    while (this.all.size < this.most) this.hire()
  }

  draw(order: TileOrder): Promise<Buffer> {
    return new Promise((done, failed) => {
      this.waiting.push({ order, done, failed })
      if (this.idle.length === 0 && this.all.size < this.most) this.hire()
      this.assign()
    })
  }

  async close() {
    await Promise.all([...this.all.keys()].map(worker => worker.terminate()))
  }

  private hire() {
    const worker = new Worker(new URL('./thread.mjs', import.meta.url), { resourceLimits })
    this.all.set(worker, undefined)
    this.idle.push(worker)
    worker.unref()
    worker.on('message', (picture: Uint8Array) => {
      this.all.get(worker)?.done(Buffer.from(picture.buffer, picture.byteOffset, picture.byteLength))
      this.all.set(worker, undefined)
      this.idle.push(worker)
      this.assign()
    })
    worker.on('error', error => this.all.get(worker)?.failed(error))
    worker.on('exit', () => {
      this.all.get(worker)?.failed(new Error('The drawing was broken off'))
      this.all.delete(worker)
      const place = this.idle.indexOf(worker)
      if (place >= 0) this.idle.splice(place, 1)
    })
  }

  private assign() {
    while (this.idle.length > 0 && this.waiting.length > 0) {
      const worker = this.idle.pop()!
      const job = this.waiting.pop()!
      this.all.set(worker, job)
      worker.postMessage(job.order)
    }
  }
}
