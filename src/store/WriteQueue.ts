import { inTurn } from '../base/inTurn'
import { logError } from '../platform/log'

/** Hands changes to the phone one after the other, in the order in which they were made. */
export class WriteQueue {
  private readonly next = inTurn()

  constructor(private readonly failureText: string) {}

  /** Gives whether the phone has kept the change; the running app goes on with it in any case. */
  add(write: () => Promise<unknown>): Promise<boolean> {
    return this.next(write).then(
      () => true,
      error => {
        logError(this.failureText, error)
        return false
      },
    )
  }
}
