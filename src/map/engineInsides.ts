import type { Map as Engine, getGlobalDispatcher } from 'maplibre-gl'

/*
 * What lies behind the engine's documented doors, so that an update which moves it is mended here alone. The types tell
 * of most; what they don't know says so.
 */

const tilesOf = (engine: Engine, source: string) => engine.style.tileManagers[source]!

export const tilesInView = (engine: Engine, source: string) => tilesOf(engine, source).getVisibleCoordinates()

/** Whether tiles of the view have not come, yet or at all. Takes next to no time, unlike the search for gaps. */
export function lacksTiles(engine: Engine, source: string): boolean {
  const tiles = tilesOf(engine, source)
  return tiles.getIds().length > tiles.getRenderableIds().length
}

/** What is drawn stays as it is, and no more tiles are asked for. */
export const pauseTiles = (engine: Engine, source: string) => engine.style.tileManagers[source]?.pause()

/**
 * By itself the engine takes what is up to ten levels coarser, which will do only while the right tile is on its way.
 * @param most so many levels, or nothing while it may do so; asked whenever the view changes
 */
export function limitStandIns(engine: Engine, source: string, most: () => number | undefined) {
  const tiles = tilesOf(engine, source)
  // Its type hides the figure.
  const kind = tiles.constructor as unknown as { maxUnderzooming: number }
  const update = tiles.update.bind(tiles)
  tiles.update = (...view) => {
    const usual = kind.maxUnderzooming
    kind.maxUnderzooming = most() ?? usual
    update(...view)
    kind.maxUnderzooming = usual
  }
}

/** Lets the limit hold for what is in view, too. */
export function renewStandIns(engine: Engine, source: string) {
  const tiles = tilesOf(engine, source)
  if (tiles.projectedCamera) tiles.update(tiles.projectedCamera, tiles.worldCoordinateHelper, tiles.terrain)
}

/** The engine's own, in milliseconds. */
const usualFade = 300

export function letSignsFade(engine: Engine, fading: boolean) {
  engine._fadeDuration = fading ? usualFade : 0
}

/** The workers start only then, whoever asks for them before. */
export function startWorkersAfter(ready: Promise<unknown>, workers: ReturnType<typeof getGlobalDispatcher>) {
  // Its type hides the pool.
  const { workerPool } = workers as unknown as { workerPool: { start(): Promise<unknown> } }
  const start = workerPool.start.bind(workerPool)
  workerPool.start = async () => {
    await ready
    return start()
  }
}
