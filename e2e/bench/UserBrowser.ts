import { type ChildProcess, spawn } from 'node:child_process'
import type { Readable, Writable } from 'node:stream'
import { findChromium } from '../../scripts/chromium'

interface Answer {
  id?: number
  method?: string
  // biome-ignore lint/suspicious/noExplicitAny: what each command gives, its caller knows
  result?: any
  // biome-ignore lint/suspicious/noExplicitAny: the same
  params?: any
  error?: { message: string }
}

export interface TraceEvent {
  name: string
  pid: number
  tid: number
  /** Microseconds. */
  ts: number
  /** Microseconds that the thread itself worked, without those when others had the processor. */
  tdur?: number
  args?: { name?: string }
}

/**
 * A browser as users have it: nobody looks into its pages. One with a tool attached to a page never uses the compiled
 * scripts that it has kept, so the app starts slower there. It is spoken to at the top alone, which opens and closes
 * pages, and tells how long each thread has worked.
 */
export class UserBrowser {
  private readonly process: ChildProcess
  private readonly waiting = new Map<number, (answer: Answer) => void>()
  private lastId = 0
  private events: TraceEvent[] = []
  private traced = () => {}

  /** With what is kept in this folder. */
  constructor(folder: string) {
    const settings = [
      '--headless=new',
      '--remote-debugging-pipe',
      `--user-data-dir=${folder}`,
      '--window-size=375,667',
      '--no-first-run',
      '--no-sandbox',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--enable-unsafe-swiftshader',
      '--password-store=basic',
      'about:blank',
    ]
    this.process = spawn(findChromium(), settings, { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'] })
    let rest = ''
    ;(this.process.stdio[4] as Readable).setEncoding('utf8').on('data', (text: string) => {
      const messages = (rest + text).split('\0')
      rest = messages.pop()!
      for (const message of messages) this.hear(JSON.parse(message))
    })
  }

  private hear(answer: Answer) {
    if (answer.id) this.waiting.get(answer.id)?.(answer)
    else if (answer.method === 'Tracing.dataCollected') this.events.push(...answer.params.value)
    else if (answer.method === 'Tracing.tracingComplete') this.traced()
  }

  private send(method: string, params: object = {}): Promise<Answer['result']> {
    const id = ++this.lastId
    ;(this.process.stdio[3] as Writable).write(`${JSON.stringify({ id, method, params })}\0`)
    return new Promise((resolve, reject) => {
      this.waiting.set(id, ({ result, error }) => {
        this.waiting.delete(id)
        if (error) reject(new Error(`${method}: ${error.message}`))
        else resolve(result)
      })
    })
  }

  /** Gives the way to close the page. */
  async open(address: string): Promise<() => Promise<void>> {
    const { targetId } = await this.send('Target.createTarget', { url: address })
    return () => this.send('Target.closeTarget', { targetId })
  }

  /** What the browser does meanwhile. */
  async watch(work: () => Promise<unknown>): Promise<TraceEvent[]> {
    this.events = []
    const includedCategories = ['toplevel', 'blink.user_timing', '__metadata']
    await this.send('Tracing.start', { traceConfig: { includedCategories, excludedCategories: ['*'] } })
    await work()
    const done = new Promise<void>(resolve => {
      this.traced = resolve
    })
    await this.send('Tracing.end')
    await done
    return this.events
  }

  /** By force: nobody needs its folder any more. */
  async close() {
    const ended = new Promise(resolve => this.process.once('exit', resolve))
    this.process.kill('SIGKILL')
    await ended
  }
}
