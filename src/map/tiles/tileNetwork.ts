import { minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { onNetworkReturn } from '../../net/networkReturn'

const firstPause = 3000
const longestPause = minuteMs
/** Some sources give only so many tiles a day, or draw a place later. */
const refusalPause = 5 * minuteMs

/** What became of the tiles that were asked for last, for all maps. */
class TileNetwork {
  /** Nothing comes through; a map that lacks tiles says so. */
  down = false
  /** Grows when tiles that were lost can be had again. */
  returns = 0
  private lost?: string
  /** Lost tiles in a row: on a weak network a single one means nothing. */
  private lostInRow = 0
  private pause = firstPause
  private timer?: ReturnType<typeof setTimeout>
  private refusal?: ReturnType<typeof setTimeout>

  constructor() {
    makeModel<this, 'lost' | 'lostInRow' | 'pause' | 'timer' | 'refusal'>(this, {
      lost: false,
      lostInRow: false,
      pause: false,
      timer: false,
      refusal: false,
    })
    onNetworkReturn(() => {
      this.pause = firstPause
      void this.tryAgain()
    })
  }

  worked() {
    this.lostInRow = 0
    this.down = false
  }

  /** Tries one of the lost tiles from time to time; when that comes, the maps ask for all they lack. */
  failed(address: string, reached: boolean) {
    this.lostInRow++
    this.down = !reached && this.lostInRow > 1
    this.lost = address
    this.timer ??= setTimeout(this.tryAgain, this.pause)
  }

  /** Tries one of the refused tiles from time to time, too. */
  refused(address: string) {
    this.refusal ??= setTimeout(this.askRefused, refusalPause, address)
  }

  private async askRefused(address: string) {
    const answer = await fetch(address).catch(() => undefined)
    this.refusal = undefined
    if (answer?.ok) this.recover()
    else this.refused(address)
  }

  private async tryAgain() {
    clearTimeout(this.timer)
    this.timer = undefined
    const { lost } = this
    if (!lost) return
    this.pause = Math.min(2 * this.pause, longestPause)
    const answer = await fetch(lost).catch(() => undefined)
    if (answer?.ok) this.recover()
    else this.failed(lost, answer !== undefined)
  }

  private recover() {
    this.lost = undefined
    this.worked()
    this.returns++
  }
}

export const tileNetwork = new TileNetwork()
