import type { Map as Engine } from 'maplibre-gl'
import { mostCoarser } from './gaps'

/** By itself the engine takes what is up to ten levels coarser, which will do only while the right tile is on its way. */
export function limitStandIns(engine: Engine, source: string, isLimited: () => boolean) {
  const tiles = engine.style.tileManagers[source]!
  const kind = tiles.constructor as unknown as { maxUnderzooming: number }
  const update = tiles.update.bind(tiles)
  tiles.update = (...view) => {
    const usual = kind.maxUnderzooming
    if (isLimited()) kind.maxUnderzooming = mostCoarser
    update(...view)
    kind.maxUnderzooming = usual
  }
}

/** Lets the limit hold for what is in view, too. */
export function renewStandIns(engine: Engine, source: string) {
  const tiles = engine.style.tileManagers[source]!
  if (tiles.projectedCamera) tiles.update(tiles.projectedCamera, tiles.worldCoordinateHelper, tiles.terrain)
}
