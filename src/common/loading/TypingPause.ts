import type { PageLife } from '../PageLife'

const typingPause = 500

/** Lets a field search by itself once the user has stopped typing. */
export class TypingPause {
  private timer?: ReturnType<typeof setTimeout>

  constructor(life: PageLife) {
    life.onEnd(() => this.cancel())
  }

  /** Each letter begins the pause anew. */
  before(run: () => void) {
    this.cancel()
    this.timer = setTimeout(run, typingPause)
  }

  cancel() {
    clearTimeout(this.timer)
  }
}
