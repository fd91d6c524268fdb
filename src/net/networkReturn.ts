import { makeModel } from '../base/model'

/** Milliseconds. The first requests on a network that has just come back often fail. */
const settling = 500

/** Milliseconds between two reports at least: one address may stay out of reach while others answer. */
const rest = 30_000

class Network {
  /** Whether anybody answered when our server was asked last; missing while nobody knows. */
  isThere?: boolean

  constructor() {
    makeModel(this)
  }

  learn(isThere?: boolean) {
    this.isThere = isThere
  }
}
export const network = new Network()

const listeners = new Set<() => void>()
let lost = false
let told = Number.NEGATIVE_INFINITY
let seek = () => {}

/** Runs after each failure, to ask the server until it answers: nobody else may ask it. */
export function seekNetworkBy(way: () => void) {
  seek = way
}

/**
 * Phones tell when a network is there again, but neither when one begins to let something through nor when the
 * server has started anew: an answer after failures says so. Gives whether all have heard of it.
 * @param answered also by the proxy of a server that is away
 */
export function learnReach(reached: boolean, answered = reached): boolean {
  network.learn(answered)
  if (!reached) {
    lost = true
    seek()
  } else if (lost && performance.now() - told >= rest) {
    lost = false
    told = performance.now()
    for (const run of listeners) run()
  }
  return !lost
}

/** Runs as soon as there may be a network again. Gives the way to end that. */
export function onNetworkReturn(run: () => void): () => void {
  listeners.add(run)
  globalThis.addEventListener?.('online', run)
  return () => {
    listeners.delete(run)
    globalThis.removeEventListener?.('online', run)
  }
}

/** The same, once the network has settled. */
export function whenNetworkReturns(run: () => unknown): () => void {
  let timer: ReturnType<typeof setTimeout>
  const stop = onNetworkReturn(() => {
    clearTimeout(timer)
    timer = setTimeout(run, settling)
  })
  return () => {
    stop()
    clearTimeout(timer)
  }
}
