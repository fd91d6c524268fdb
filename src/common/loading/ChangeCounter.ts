import { reaction } from 'mobx'
import { makeModel } from '../../base/model'
import type { PageLife } from '../PageLife'

/**
 * Tells all open pages that the user has changed something of one kind, on whichever page, so that they load their
 * figures anew.
 */
export class ChangeCounter {
  /** Since the start. */
  count = 0

  constructor() {
    makeModel(this)
  }

  add() {
    this.count++
  }

  /** Runs after each change while the page is open. */
  follow(life: PageLife, run: () => unknown) {
    life.onEnd(
      reaction(
        () => this.count,
        () => void run(),
      ),
    )
  }
}
