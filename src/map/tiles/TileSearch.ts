import type { GrowingPause } from '../../net/GrowingPause'

/** Asks from time to time for one of the tiles that did not come, until it does. */
export class TileSearch {
  private address?: string
  private timer?: ReturnType<typeof setTimeout>

  constructor(
    private readonly server: { ask: (address: string) => Promise<unknown>; found: () => void },
    private readonly pause: GrowingPause,
  ) {}

  /** Whoever asks in vain calls this again. */
  lookFor(address: string) {
    this.address = address
    this.timer ??= setTimeout(this.tryAgain, this.pause.next())
  }

  /** The network may be back. */
  hurry() {
    this.pause.beginAnew()
    void this.tryAgain()
  }

  private readonly tryAgain = async () => {
    clearTimeout(this.timer)
    this.timer = undefined
    const { address } = this
    if (address === undefined) return
    await this.server.ask(address).catch(() => {})
    // It was asked for in vain again. Where it is only refused now, the server may have the others.
    if (this.timer) return
    this.address = undefined
    this.pause.beginAnew()
    this.server.found()
  }
}
