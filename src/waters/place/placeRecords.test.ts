/*
 * Checks which entries around a market become places and what they take over from it.
 */
import { expect, test } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import type { MapPlace } from '../place'
import { neighboursOf } from './placeRecords'

test('leads to the places around, but not to itself or to one without an id', () => {
  const market: MapPlace = {
    id: '1',
    placeType: 18,
    name: '八市',
    position: gcj02(24, 118),
    source: 'search',
    properties: {},
  }
  // The first entry is the market itself, as 1 reads as '1'. The last lacks a longitude and a
  // name, so it gets the market's 118 and the given word.
  const found = neighboursOf(market, [{ id: 1 }, { name: '没有编号' }, 'odd', { id: 2, lat: '25' }], '菜市场')
  expect(found).toHaveLength(1)
  expect(found[0]).toMatchObject({
    id: '2',
    name: '菜市场',
    position: { lat: 25, lng: 118 },
    source: 'wet-market-nearby',
  })
})
