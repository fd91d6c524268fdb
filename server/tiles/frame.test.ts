import { describe, expect, test } from 'vitest'
import { convertCoordinates, type System, wgs84 } from '../../src/base/coordinates'
import { TileFrame, toPlane, world } from './frame'

const places = [wgs84(24.4329, 118.0993), wgs84(38.91, 121.64), wgs84(18.25, 109.51), wgs84(-33.86, 151.21)]

/** Where a map of that system expects a place, in pixels of its tile. */
function expected(lat: number, lng: number, system: System, z: number) {
  const shown = convertCoordinates(wgs84(lat, lng), system)
  const { x, y } = toPlane(shown.lng, shown.lat)
  const width = world / 2 ** z
  const [column, row] = [Math.floor(x / width), Math.floor(y / width)]
  return { column, row, px: (x / width - column) * 512, py: (y / width - row) * 512 }
}

describe.each(['gcj02', 'wgs84'] as const)('a tile in %s', system => {
  test.each([8, 12, 15, 18])('has its places where a map of that system looks for them, at zoom %i', z => {
    for (const { lat, lng } of places) {
      const { column, row, px, py } = expected(lat, lng, system, z)
      const frame = TileFrame.ofTile(z, column, row, system)
      const drawn = frame.pixel(toPlane(lng, lat))
      // Far views are right to a pixel, near ones to half a metre.
      const slack = Math.max(1, 0.5 * frame.scale)
      expect(Math.hypot(drawn.x - px, drawn.y - py)).toBeLessThan(slack)
      const back = frame.pixel(frame.under(px, py))
      expect([back.x, back.y]).toEqual([expect.closeTo(px, 4), expect.closeTo(py, 4)])
    }
  })
})
