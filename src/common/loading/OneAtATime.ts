import { runInAction } from 'mobx'
import { makeModel } from '../../base/model'

/** An action that takes no second tap until the first is answered. */
export class OneAtATime {
  busy = false

  constructor() {
    makeModel(this)
  }

  /** Does nothing, and gives nothing, while an earlier run is under way. */
  async run<T>(action: () => Promise<T>): Promise<T | undefined> {
    if (this.busy) return undefined
    this.busy = true
    try {
      return await action()
    } finally {
      runInAction(() => {
        this.busy = false
      })
    }
  }
}
