import { availableParallelism, totalmem } from 'node:os'
import { Worker } from 'node:worker_threads'
import { clamp } from '../../src/base/numbers'
import { hungUp } from '../answers'

interface Job<Order> {
  order: Order
  /** Whether anybody still waits for the picture. */
  isWanted: () => boolean
  done: (picture: Buffer) => void
  failed: (error: Error) => void
}

/** Up to 60 MB are in use; without a limit the garbage of reading the world would stay for long. */
const resourceLimits = { maxOldGenerationSizeMb: 96, maxYoungGenerationSizeMb: 16 }

/** Bytes of the machine's memory for each thread. It takes up to 150 MB itself, as it holds the whole world. */
const memoryForEach = 400_000_000

/** Milliseconds without an order, after each of which a thread ends and gives its memory back. */
const usualPatience = 30_000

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
  private idle: Worker[] = []
  /** One at a time gets ready, which keeps a processor busy for a second or two. */
  private beginner?: Worker
  /** What each caller has ordered, the newest last. The first caller is next. */
  private readonly waiting = new Map<string, { jobs: Job<Order>[]; newestFirst: boolean }>()
  private readonly quiet: NodeJS.Timeout

  /** `drawings`: the file whose function `draw` makes a picture from an order. */
  constructor(
    private readonly drawings: URL,
    most = 3,
    patience = usualPatience,
  ) {
    const affordable = Math.min(availableParallelism() - 1, Math.floor(memoryOfMachine() / memoryForEach))
    this.most = clamp(affordable, 1, most)
    this.quiet = setTimeout(() => this.shrink(), patience).unref()
  }

  /** Reading the world takes a thread a second or two: one does so before somebody waits for a tile. */
  prepare() {
    if (this.threads.size === 0) this.hire()
  }

  draw(order: Order, caller = '', isWanted = () => true): Promise<Buffer> {
    this.quiet.refresh()
    return new Promise((done, failed) => {
      const own = this.waiting.get(caller) ?? { jobs: [], newestFirst: true }
      own.jobs.push({ order, isWanted, done, failed })
      this.waiting.set(caller, own)
      if (this.idle.length === 0 && !this.beginner && this.threads.size < this.most) this.hire()
      this.assign()
    })
  }

  /** What is still being drawn comes to nothing: those who wait for it are cut off as well. */
  async close() {
    const threads = [...this.threads.keys()]
    this.most = 0
    this.threads.clear()
    this.waiting.clear()
    await Promise.all(threads.map(thread => thread.terminate()))
  }

  private shrink() {
    const thread = this.idle.shift()
    if (thread) {
      this.threads.delete(thread)
      thread.terminate()
    }
    if (this.threads.size > 0) this.quiet.refresh()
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
    this.idle = this.idle.filter(each => each !== thread)
    if (this.beginner === thread) this.beginner = undefined
    if (this.threads.size > 0) return
    for (const { jobs } of this.waiting.values()) for (const job of jobs) job.failed(error)
    this.waiting.clear()
  }

  private assign() {
    while (this.idle.length > 0) {
      const job = this.next()
      if (!job) return
      const thread = this.idle.pop()!
      this.threads.set(thread, job)
      thread.postMessage(job.order)
    }
  }

  /**
   * Callers take turns, each by turns with the newest of his orders, which he looks at now, and with the oldest, which
   * would else wait until no new ones come. What nobody waits for any more is dropped.
   */
  private next(): Job<Order> | undefined {
    for (const [caller, { jobs, newestFirst }] of this.waiting) {
      this.waiting.delete(caller)
      const wanted = jobs.filter(job => job.isWanted())
      for (const job of jobs) if (!wanted.includes(job)) job.failed(hungUp())
      const next = newestFirst ? wanted.pop() : wanted.shift()
      if (wanted.length > 0) this.waiting.set(caller, { jobs: wanted, newestFirst: !newestFirst })
      if (next) return next
    }
  }
}

/** Less than the machine has where the server runs in a container with a limit. */
const memoryOfMachine = () => Math.min(totalmem(), process.constrainedMemory() || Number.POSITIVE_INFINITY)
