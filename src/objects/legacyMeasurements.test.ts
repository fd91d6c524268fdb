/*
 * Runs the takeover of old measurements against an in-memory database: four old entries go in, two
 * objects come out, and a second run adds nothing.
 */
import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { convertCoordinates, gcj02 } from '../base/coordinates'
import { haversineMeters } from '../shared/distance'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { migrateLegacyMeasurements } from './legacyMeasurements'
import { mapObjects } from './mapObjectStore'
import { measurementOf } from './measure/measureRecord'

const at = (lat: number, lng: number) => ({ lat, lng })
const corners = [at(24.45, 118.08), at(24.46, 118.08), at(24.46, 118.09)]

test('old measurements are taken over once, to the place where they lay on the map', async () => {
  // Two entries must vanish: "2" has one readable point, too few for a distance, and "3" has a
  // mode that readLegacy refuses.
  const old = [
    {
      id: '1',
      mode: 'area',
      points: [...corners, corners[0]],
      name: '塘',
      strokeColorHex: 'ff0000',
      createdAt: 5,
    },
    { id: '2', mode: 'distance', points: [corners[0], {}] },
    { id: '3', mode: 'volume', points: corners },
    { id: '4', mode: 'distance', points: corners, visibleOnMap: false },
  ]
  await openPreferences(memoryStorage({ mapMeasureRecords: JSON.stringify(old) }))
  await migrateLegacyMeasurements()
  const [area, distance, ...others] = mapObjects.live
  expect(others).toEqual([])
  expect(area).toMatchObject({ id: 'legacy_measure_1', title: '塘', createdAt: 5, sourceType: 'legacy' })
  expect(area!.syncMeta).toMatchObject({ syncState: 'pending', opId: expect.stringMatching(/^op_upsert_/) })
  const { points, style } = measurementOf(area!)!
  expect(style).toMatchObject({ strokeColorHex: '#FF0000', showAreaValue: false, visibleOnMap: true })
  // Four points were given, but the last repeats the first, so three remain.
  expect(points).toHaveLength(3)
  // Stored points are WGS-84, so the corner is turned back into GCJ-02 before it is compared, to
  // within a centimetre.
  expect(haversineMeters(convertCoordinates(points[0]!, 'gcj02'), gcj02(24.45, 118.08))).toBeLessThan(0.01)
  expect(measurementOf(distance!)).toMatchObject({ name: '距离测量', style: { visibleOnMap: false } })

  // A measurement that the user deletes after the takeover must not come back with the next start.
  await mapObjects.delete('legacy_measure_1')
  await migrateLegacyMeasurements()
  expect(mapObjects.live).toEqual([distance])
})
