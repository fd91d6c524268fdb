import { availableParallelism } from 'node:os'
import { Worker } from 'node:worker_threads'
import { clamp } from '../../src/base/numbers'

interface Job<Order> {
  order: Order
  done: (picture: Buffer) => void
  failed: (error: Error) => void
}

/** Up to 60 MB are in use; without a limit the garbage of reading the world would stay for long. */
const resourceLimits = { maxOldGenerationSizeMb: 96, maxYoungGenerationSizeMb: 16 }

/** All threads but one end after so many milliseconds without an order: each holds the whole world. */
const patience = 20_000

/** What a thread says: that it is ready for work, and what became of each order. */
interface Message {
  picture?: Uint8Array
  failure?: string
}

/** Draws beside the thread that answers, a few pictures at a time. */
export class DrawingOffice<Order> {
  private most: number
  /** With what each thread has to draw; nothing while it gets ready or has no work. */
  private readonly threads = new Map<Worker, Job<Order> | undefined>()
  private readonly idle: Worker[] = []
  /** One at a time gets ready, which keeps a processor busy for a second or two. */
  private beginner?: Worker
  /** The last one ordered is drawn first: it is the one that somebody looks at now. */
  private readonly waiting: Job<Order>[] = []
  private readonly quiet = setTimeout(() => this.shrink(), patience).unref()

  /** `drawings`: the file whose function `draw` makes a picture from an order. */
  constructor(
    private readonly drawings: URL,
    most = 3,
  ) {
    this.most = clamp(availableParallelism() - 1, 1, most)
  }

  /** Reading the world takes a thread a second or two: one does so before somebody waits for a tile. */
  prepare() {
    if (this.threads.size === 0) this.hire()
  }

  draw(order: Order): Promise<Buffer> {
    this.quiet.refresh()
    return new Promise((done, failed) => {
      this.waiting.push({ order, done, failed })
      if (this.idle.length === 0 && !this.beginner && this.threads.size < this.most) this.hire()
      this.assign()
    })
  }

  /** What is still being drawn comes to nothing: those who wait for it are cut off as well. */
  async close() {
    const threads = [...this.threads.keys()]
    this.most = 0
    this.threads.clear()
    this.waiting.length = 0
    await Promise.all(threads.map(thread => thread.terminate()))
  }

  private shrink() {
    for (const thread of this.idle.splice(1)) {
      this.threads.delete(thread)
      thread.terminate()
    }
  }

  private hire() {
    const thread = new Worker(new URL('./thread.mjs', import.meta.url), {
      resourceLimits,
      workerData: this.drawings.href,
    })
    thread.unref()
    this.beginner = thread
    this.threads.set(thread, undefined)
    thread.on('message', ({ picture, failure }: Message) => {
      if (!this.threads.has(thread)) return // The office has closed.
      const job = this.threads.get(thread)
      if (picture) job?.done(Buffer.from(picture.buffer, picture.byteOffset, picture.byteLength))
      else job?.failed(new Error(failure))
      if (this.beginner === thread) this.beginner = undefined
      this.threads.set(thread, undefined)
      this.idle.push(thread)
      this.assign()
    })
    thread.on('error', error => this.lose(thread, error))
    thread.on('exit', () => this.lose(thread, new Error('The drawing was broken off')))
  }

  /** Its picture cannot be drawn; without any thread left nobody would draw the waiting ones either. */
  private lose(thread: Worker, error: Error) {
    this.threads.get(thread)?.failed(error)
    this.threads.delete(thread)
    if (this.beginner === thread) this.beginner = undefined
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
