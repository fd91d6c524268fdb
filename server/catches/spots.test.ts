/*
 * Compares bySpot, which finds spots by cell and place number, with a plain search through the
 * spots, on a thousand thrown catches where cells are awkward: around zero, far north and across
 * 180 degrees.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { haversineMeters } from '../../src/shared/distance'
import { Dice } from '../world/dice'
import { bySpot, type PlacedCatch } from './spots'

/** Asks every spot. */
function spotsByHand(catches: PlacedCatch[]): PlacedCatch[][] {
  const spots: PlacedCatch[][] = []
  const at = ({ lat, lng }: PlacedCatch) => wgs84(lat, lng)
  for (const caught of catches) {
    // The 0 keeps two catches without a place number from counting as at the same place; thrown
    // numbers begin at 1.
    const isSpot = ([first]: PlacedCatch[]) =>
      haversineMeters(at(first!), at(caught)) <= 100 || (first!.placeId ?? 0) === caught.placeId
    const known = spots.find(isSpot)
    if (known) known.push(caught)
    else spots.push([caught])
  }
  return spots
}

test.each([
  ['Xiamen', 24.4, 118],
  ['the equator and Greenwich', -0.005, -0.005],
  ['the far north', 69, 20],
  ['Fiji, where the day begins', -17, 179.995],
])('catches belong to the first spot within 100 m or at the same place, also near %s', (_, south, west) => {
  const dice = new Dice(7)
  const catches = Array.from({ length: 1000 }, (_, id) => {
    const lng = west + dice.throw() * 0.01
    const placeId = dice.happens(0.2) ? dice.whole(1, 50) : undefined
    // Past 180 degrees the longitude goes on from the other side: 180.003 becomes -179.997.
    return { id, lat: south + dice.throw() * 0.01, lng: lng > 180 ? lng - 360 : lng, placeId }
  })
  const spots = bySpot(catches)
  expect(spots.length).toBeGreaterThan(20)
  expect(spots).toEqual(spotsByHand(catches))
})
