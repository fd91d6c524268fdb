import { makeModel } from '../../base/model'
import { isPhoneFull } from '../../platform/isPhoneFull'

/** Keeps tiles on a phone that is nearly full, and knows when it can't: what is seen then is missing at sea. */
export class RoomForTiles {
  isLacking = false
  private making?: Promise<boolean>
  /** How often room was made since a tile was kept. Where others fill the phone, no tile that goes makes any. */
  private vain = 0

  /** @param spares what can go, the least needed first; each says whether it let go of anything */
  constructor(private readonly spares: (() => Promise<boolean>)[]) {
    makeModel<this, 'spares' | 'making' | 'vain'>(this, { spares: false, making: false, vain: false })
  }

  async keep(put: () => Promise<void>): Promise<void> {
    try {
      await put()
      this.vain = 0
      this.tell(false)
    } catch (error) {
      if (!isPhoneFull(error)) return
      // Many tiles come at once, and all of them wait for the same room.
      this.making ??= this.makeRoom().finally(() => {
        this.making = undefined
      })
      if (await this.making) return this.keep(put)
      this.tell(true)
    }
  }

  private async makeRoom(): Promise<boolean> {
    if (this.vain === this.spares.length) return false
    this.vain++
    for (const letGo of this.spares) if (await letGo().catch(() => false)) return true
    return false
  }

  private tell(isLacking: boolean) {
    this.isLacking = isLacking
  }
}
