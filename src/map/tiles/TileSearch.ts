interface Pauses {
  /** Milliseconds before the first try. Each that fails doubles them. */
  pause: number
  longestPause: number
}

/** Asks from time to time for one of the tiles that did not come, until it does. */
export class TileSearch {
  private address?: string
  private timer?: ReturnType<typeof setTimeout>
  private pause: number

  constructor(
    private readonly server: { ask: (address: string) => Promise<unknown>; found: () => void },
    private readonly pauses: Pauses,
  ) {
    this.pause = pauses.pause
  }

  /** Whoever asks in vain calls this again. */
  lookFor(address: string) {
    this.address = address
    this.timer ??= setTimeout(this.tryAgain, this.pause)
  }

  /** The network may be back. */
  hurry() {
    this.pause = this.pauses.pause
    void this.tryAgain()
  }

  private readonly tryAgain = async () => {
    clearTimeout(this.timer)
    this.timer = undefined
    const { address } = this
    if (address === undefined) return
    this.pause = Math.min(2 * this.pause, this.pauses.longestPause)
    await this.server.ask(address).catch(() => {})
    // It was asked for in vain again. Where it is only refused now, the server may have the others.
    if (this.timer) return
    this.address = undefined
    this.pause = this.pauses.pause
    this.server.found()
  }
}
