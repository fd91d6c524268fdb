import { minuteMs } from '../../base/chinaTime'
import { imageFormat } from '../../base/imageFormat'
import { makeModel } from '../../base/model'
import { GrowingPause } from '../../net/GrowingPause'
import { readPieces } from '../../net/readPieces'
import { askNetwork } from '../../net/seekNetwork'
import { unlessAborted } from '../../net/unlessAborted'
import { TileSearch } from './TileSearch'

/**
 * Milliseconds without a byte of any tile after which a server counts as silent. How long a single tile takes says
 * nothing: on a slow network they wait in a row.
 */
const longestSilence = 10_000

/** After so long what was asked for will hardly come, and new requests would only wait behind it. */
const longestWait = 30_000

/** By so much a busy phone may run a timer too late. */
const longestDelay = 3000

/** By this number the engine knows to look for a coarser tile of the same place. */
const noTile = (address: string) => Object.assign(new Error(`No tile at ${address}`), { status: 404 })

const mayComeSoon = (status: number) => status === 429 || status >= 500

/** A `Blob` would do so, too, but lets the map stutter: the browser keeps its parts in another process. */
function joined(pieces: Uint8Array<ArrayBuffer>[]): ArrayBuffer {
  const whole = new Uint8Array(pieces.reduce((length, piece) => length + piece.length, 0))
  let end = 0
  for (const piece of pieces) {
    whole.set(piece, end)
    end += piece.length
  }
  return whole.buffer
}

/**
 * What became of the tiles that a server was asked for last. It often serves several sources, and on a slow network the
 * tiles of one wait for those of the other. A refused tile changes nothing: the server may have others.
 */
export class TileServer {
  state: 'answers' | 'silent' | 'unreachable' = 'answers'
  private silence = new AbortController()
  private readonly requests = new Set<AbortController>()
  private heardAt = 0
  private timer?: ReturnType<typeof setTimeout>
  /** When the timer should have run. */
  private dueAt = 0
  /** On a weak network a single one means nothing. */
  private lostInRow = 0
  private readonly lost = new TileSearch(this, new GrowingPause(3000, minuteMs))
  /** Some sources give only so many tiles a day, or draw a place later. */
  private readonly refused = new TileSearch(this, new GrowingPause(5 * minuteMs, 5 * minuteMs))

  /** @param found tells that tiles which were missing can be had now */
  constructor(readonly found: () => void) {
    makeModel<this, 'silence' | 'requests' | 'heardAt' | 'timer' | 'dueAt' | 'lostInRow'>(this, {
      found: false,
      silence: false,
      requests: false,
      heardAt: false,
      timer: false,
      dueAt: false,
      lostInRow: false,
    })
  }

  /** A tile for the map. While the server is silent it counts as missing, and what has been asked for goes on. */
  get(address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
    if (this.state !== 'silent') return unlessAborted(this.silence.signal, this.ask(address, signal))
    this.lost.lookFor(address)
    return Promise.reject(noTile(address))
  }

  async ask(address: string, signal?: AbortSignal): Promise<ArrayBuffer> {
    const request = new AbortController()
    this.listen(request)
    try {
      const answer = await fetch(address, {
        signal: signal ? AbortSignal.any([signal, request.signal]) : request.signal,
        // Browsers send few requests at a time, and a page that the user opens must not wait for forty tiles.
        priority: 'low',
      })
      const pieces: Uint8Array<ArrayBuffer>[] = []
      this.hear()
      await readPieces(answer, piece => {
        pieces.push(piece)
        this.hear()
      })
      const tile = joined(pieces)
      // Some servers answer with a page that says what is wrong, and call it a success.
      if (answer.ok && imageFormat(tile)) return tile
      const search = mayComeSoon(answer.status) ? this.lost : this.refused
      search.lookFor(address)
    } catch (error) {
      if (signal?.aborted) throw error
      this.lose(address)
    } finally {
      this.requests.delete(request)
    }
    throw noTile(address)
  }

  /** The phone has a network again. */
  tryAgain() {
    // Else new requests would wait behind those that hang.
    if (this.state === 'silent') this.giveUp()
    this.lost.hurry()
  }

  private listen(request: AbortController) {
    if (this.requests.size === 0) this.heardAt = performance.now()
    this.requests.add(request)
    if (!this.timer) this.judgeIn(longestSilence)
  }

  private judgeIn(delay: number) {
    this.dueAt = performance.now() + delay
    this.timer = setTimeout(this.judgeSilence, delay)
  }

  private judgeSilence() {
    this.timer = undefined
    if (this.requests.size === 0) return
    const now = performance.now()
    // The phone has slept, and heard nothing meanwhile.
    if (now - this.dueAt > longestDelay) this.heardAt = now
    const silentFor = now - this.heardAt
    if (silentFor >= longestWait) return this.giveUp()
    const isSilent = silentFor >= longestSilence
    if (isSilent) this.fail('silent')
    this.judgeIn((isSilent ? longestWait : longestSilence) - silentFor)
  }

  private giveUp() {
    for (const request of this.requests) request.abort()
  }

  private lose(address: string) {
    this.lostInRow++
    if (this.lostInRow > 1 && this.state === 'answers') this.fail('unreachable')
    this.lost.lookFor(address)
  }

  private fail(state: 'silent' | 'unreachable') {
    if (state === this.state) return
    this.state = state
    if (state === 'silent') this.silence.abort(noTile('a silent server'))
    void askNetwork()
  }

  private hear() {
    this.heardAt = performance.now()
    this.lostInRow = 0
    if (this.state === 'answers') return
    this.state = 'answers'
    if (!this.silence.signal.aborted) return
    this.silence = new AbortController()
    this.found()
  }
}
