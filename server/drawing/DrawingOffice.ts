import { type ChildProcess, fork } from 'node:child_process'
import { availableParallelism, totalmem } from 'node:os'
import { fileURLToPath } from 'node:url'
import { clamp } from '../../src/base/numbers'
import { hungUp, Refusal } from '../answers'
import type { Drawings } from './drawings'

// biome-ignore lint/suspicious/noExplicitAny: each drawing has details of its own
type AnyDrawings = Record<string, (...details: any[]) => unknown>

/** The name of a drawing, and its details. */
type Order<All extends AnyDrawings, Name extends keyof All> = [Name, ...Parameters<All[Name]>]

type PictureName = {
  [Name in keyof Drawings]: Awaited<ReturnType<Drawings[Name]>> extends Buffer ? Name : never
}[keyof Drawings]
export type PictureOrder = { [Name in PictureName]: Order<Drawings, Name> }[PictureName]

interface Job {
  order: () => unknown[]
  isWanted: () => boolean
  done: (drawn: never) => void
  failed: (error: Error) => void
}

/** What a painter says: that it is ready for work, and what became of each order. */
interface Message {
  drawn?: unknown
  failure?: string
}

/** Bytes of the machine's memory for each painter. It takes up to 300 MB itself, as it holds the whole world. */
const memoryForEach = 400_000_000

/** Megabytes. */
const mostOfScripts = 128

/** Milliseconds without an order, after each of which a painter ends and gives its memory back. */
const usualPatience = 30_000

/** Draws beside the process that answers, a few pictures at a time, and looks at what others have drawn. */
export class DrawingOffice<All extends AnyDrawings = Drawings> {
  private most: number
  /** With what each has to draw; nothing while it gets ready or has no work. */
  private readonly painters = new Map<ChildProcess, Job | undefined>()
  private idle: ChildProcess[] = []
  /** One at a time gets ready, which keeps a processor busy for a second or two. */
  private beginner?: ChildProcess
  private waiting: Job[] = []
  private readonly quiet: NodeJS.Timeout

  /** `drawings`: the file that exports them under this name. */
  constructor(
    private readonly drawings = new URL('./drawings.ts', import.meta.url),
    most = 3,
    patience = usualPatience,
  ) {
    const affordable = Math.min(availableParallelism() - 1, Math.floor(memoryOfMachine() / memoryForEach))
    this.most = clamp(affordable, 1, most)
    this.quiet = setTimeout(() => this.shrink(), patience).unref()
  }

  /**
   * An order that takes much memory comes as a function, which is called when its turn has come. What nobody wants by then
   * isn't drawn.
   */
  draw<Name extends keyof All>(
    order: Order<All, Name> | (() => Order<All, Name>),
    isWanted = () => true,
  ): Promise<Awaited<ReturnType<All[Name]>>> {
    this.quiet.refresh()
    return new Promise((done, failed) => {
      const whole = typeof order === 'function' ? order : () => order
      this.waiting.push({ order: whole, isWanted, done, failed })
      this.assign()
    })
  }

  /** What is still being drawn comes to nothing: those who wait for it are cut off as well. */
  close = () => {
    clearTimeout(this.quiet)
    this.most = 0
    this.waiting = []
    for (const painter of this.painters.keys()) this.dismiss(painter)
  }

  private shrink() {
    const painter = this.idle.shift()
    if (painter) this.dismiss(painter)
    if (this.painters.size > 0) this.quiet.refresh()
  }

  private dismiss(painter: ChildProcess) {
    this.painters.delete(painter)
    painter.kill('SIGKILL')
  }

  private hire() {
    const painter = fork(fileURLToPath(new URL('./painter.ts', import.meta.url)), [this.drawings.href], {
      execArgv: [`--import=${import.meta.resolve('tsx')}`, `--max-old-space-size=${mostOfScripts}`],
      // Else what photos have taken stays with each of its threads.
      env: { ...process.env, MALLOC_ARENA_MAX: '1' },
      // Pictures travel as they are.
      serialization: 'advanced',
    })
    painter.unref()
    painter.channel?.unref()
    this.beginner = painter
    this.painters.set(painter, undefined)
    painter.on('message', ({ drawn, failure }: Message) => {
      if (!this.painters.has(painter)) return // The office has closed.
      const job = this.painters.get(painter)
      if (failure === undefined) job?.done(drawn as never)
      else job?.failed(new Error(failure))
      if (this.beginner === painter) this.beginner = undefined
      this.painters.set(painter, undefined)
      this.idle.push(painter)
      this.assign()
    })
    painter.on('error', () => this.lose(painter))
    painter.on('exit', () => this.lose(painter))
  }

  /** Its picture may still be drawn another time. The others get a new painter, unless none gets ready any more. */
  private lose(painter: ChildProcess) {
    if (!this.painters.has(painter)) return // It was dismissed.
    this.painters.get(painter)?.failed(brokenOff())
    this.painters.delete(painter)
    this.idle = this.idle.filter(each => each !== painter)
    if (this.beginner === painter) {
      this.beginner = undefined
      if (this.painters.size > 0) return
      for (const job of this.waiting.splice(0)) job.failed(brokenOff())
    }
    this.assign()
  }

  private assign() {
    while (this.idle.length > 0) {
      const job = this.waiting.shift()
      if (!job) return
      if (!job.isWanted()) {
        job.failed(hungUp())
        continue
      }
      try {
        const order = job.order()
        const painter = this.idle.pop()!
        this.painters.set(painter, job)
        painter.send(order)
      } catch (error) {
        job.failed(error as Error)
      }
    }
    if (this.waiting.length > 0 && !this.beginner && this.painters.size < this.most) this.hire()
  }
}

const brokenOff = () => new Refusal('服务器繁忙，请稍后重试', 503)

/** Less than the machine has where the server runs in a container with a limit. */
const memoryOfMachine = () => Math.min(totalmem(), process.constrainedMemory() || Number.POSITIVE_INFINITY)
