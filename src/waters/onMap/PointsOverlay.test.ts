/*
 * Two points that share an id but differ in type are answered to one refresh, the second drawn one
 * is tapped, and the test checks which page was asked for and which drawn point is active.
 */
import { expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { placeKind } from '../../shared/placeKind'
import { openPlacePage } from '../openPlace'
import { fetchPointGroups } from './api'
import { openTestMap } from './map.testing'
import { PointsOverlay } from './PointsOverlay'

vi.mock('./api')
vi.mock('../openPlace')

test('of a spot and a catch with the same id the tapped one opens and stands out', async () => {
  const { home, drawn } = await openTestMap([placeKind.spot, placeKind.catch])
  const points = new PointsOverlay(home)
  const point = { id: '8001', name: '' }
  vi.mocked(fetchPointGroups).mockResolvedValue([
    { ...point, placeType: placeKind.spot, position: gcj02(24.4, 118.1) },
    { ...point, placeType: placeKind.catch, position: gcj02(24.5, 118.1) },
  ])
  const box = { west: 118, south: 24, east: 119, north: 25, system: 'gcj02' as const }
  await points.refresh({ box, zoom: 12 }, new AbortController().signal)

  const shown = () => drawn('points-source').map(({ properties }) => properties!)
  // The tap hands back the drawn properties, whose key joins type and id; a search by id alone
  // would find the spot, which comes first.
  points.tapped({ layer: 'points-img', properties: shown()[1]!, position: gcj02(24.5, 118.1) })
  expect(openPlacePage).toHaveBeenCalledWith(expect.objectContaining({ placeType: placeKind.catch }))
  // Texts rather than booleans, because pointOnMap writes this property as a text.
  expect(shown().map(({ active }) => active)).toEqual(['false', 'true'])
})
