/*
 * Checks hasGaps and isBlurred on a made-up engine that has just what they read: visible tiles,
 * zoom, container and projection. Zoom 1 with tiles of 256 pixels asks for level 2.
 */
import { type Map as Engine, MercatorCoordinate } from 'maplibre-gl'
import { expect, test } from 'vitest'
import { hasGaps, isBlurred } from './gaps'

type Tile = [z: number, x: number, y: number, wrap?: number]

/** Four tiles of level 2 meet in the middle of the view, which is as large as one of them. */
function engineWith(tiles: Tile[], { left = 0.375, zoom = 1 } = {}): Engine {
  const side = 256
  const coordinates = tiles.map(([z, x, y, wrap = 0]) => ({ wrap, canonical: { z, x, y } }))
  return {
    style: { tileManagers: { base: { getVisibleCoordinates: () => coordinates } } },
    getSource: () => ({ tileSize: 256, maxzoom: 18 }),
    getZoom: () => zoom,
    getContainer: () => ({ clientWidth: side, clientHeight: side }),
    // The view covers 0.375 to 0.625 of the world, so each corner lies in another tile.
    unproject: ([x, y]: [number, number]) =>
      new MercatorCoordinate(left + (x / side) * 0.25, 0.375 + (y / side) * 0.25).toLngLat(),
  } as unknown as Engine
}

const four: Tile[] = [
  [2, 1, 1],
  [2, 2, 1],
  [2, 1, 2],
  [2, 2, 2],
]

test('a view has gaps where neither its own tiles nor others of the same place have come', () => {
  expect(hasGaps(engineWith(four), 'base')).toBe(false)
  for (const missing of four) {
    const others = four.filter(tile => tile !== missing)
    expect(hasGaps(engineWith(others), 'base')).toBe(true)
    // The world tile is two levels coarser, within mostCoarser.
    expect(hasGaps(engineWith([...others, [0, 0, 0]]), 'base')).toBe(false)
  }
})

test('a tile one level coarser will do, the next is a blur, and four levels on land may pass for water', () => {
  const [first, ...others] = four
  expect(isBlurred(engineWith([first!, ...others]), 'base')).toBe(false)
  expect(isBlurred(engineWith([[1, 0, 0], ...others]), 'base')).toBe(false)
  expect(isBlurred(engineWith([[0, 0, 0], ...others]), 'base')).toBe(true)
  // Zoom 4 asks for level 5 and accepts level 2, three coarser; zoom 5 asks for level 6 and
  // accepts no less than 3.
  expect([4, 5].map(zoom => hasGaps(engineWith(four, { zoom }), 'base'))).toEqual([false, true])
})

test('across the date line the tiles of the next world count', () => {
  // The view runs from 0.875 to 1.125; less the wrap of 1, its right edge falls into column 0.
  const beyond: Tile[] = [
    [2, 3, 1],
    [2, 3, 2],
    [2, 0, 1, 1],
    [2, 0, 2, 1],
  ]
  expect(hasGaps(engineWith(beyond, { left: 0.875 }), 'base')).toBe(false)
  expect(hasGaps(engineWith(beyond.slice(0, 3), { left: 0.875 }), 'base')).toBe(true)
})
