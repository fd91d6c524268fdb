/** What waits, by who has asked for it: callers take turns, so nobody waits for all that another has asked for. */
export class Turns<Job> {
  /** The first caller is next. */
  private readonly waiting = new Map<string, { jobs: Job[]; turn: number }>()

  get areOver(): boolean {
    return this.waiting.size === 0
  }

  add(caller: string, job: Job) {
    const own = this.waiting.get(caller)
    if (own) own.jobs.push(job)
    else this.waiting.set(caller, { jobs: [job], turn: 0 })
  }

  /** `take` takes out of what a caller has waiting: the oldest, unless it says otherwise. Turns count from 0. */
  next(take: (jobs: Job[], turn: number) => Job | undefined = jobs => jobs.shift()): Job | undefined {
    for (const [caller, { jobs, turn }] of this.waiting) {
      this.waiting.delete(caller)
      const next = take(jobs, turn)
      if (jobs.length > 0) this.waiting.set(caller, { jobs, turn: turn + 1 })
      if (next !== undefined) return next
    }
  }
}
