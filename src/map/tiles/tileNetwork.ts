import { minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { onNetworkReturn } from '../../net/networkReturn'

const firstPause = 3000
const longestPause = minuteMs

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

  constructor() {
    makeModel<this, 'lost' | 'lostInRow' | 'pause' | 'timer'>(this, {
      lost: false,
      lostInRow: false,
      pause: false,
      timer: false,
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
