import { makeObservable, observable, runInAction } from 'mobx'
import { type RecordWrite, writeRecords } from '../store/writeRecords'

/** One exchange with the server: how far it is and what went wrong. */
export class SyncRun {
  readonly startedAt = Date.now()
  uploaded = 0
  downloaded = 0
  conflicts = 0
  /** Why something has not reached the server or this phone, by its kind and id. */
  readonly failures = new Map<string, string>()
  /** What happens now, for the user. */
  step = '正在准备'

  constructor(readonly signal: AbortSignal) {
    makeObservable(this, { step: observable })
  }

  say(step: string) {
    runInAction(() => {
      this.step = step
    })
  }

  /** Stores all of it or nothing; and nothing at all once the records on this phone are somebody else's. */
  async write(collect: (write: RecordWrite) => void): Promise<void> {
    this.signal.throwIfAborted()
    await writeRecords(collect)
  }
}
