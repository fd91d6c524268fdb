import { expect, test } from 'vitest'
import { banZoneFromProperties, readBanZoneCollection } from './banZone'

test('a ban zone of an unknown kind is provincial, and banned unless the server says otherwise', () => {
  expect(banZoneFromProperties({ typeCode: 'river' })).toMatchObject({
    typeCode: 'provincial',
    isCurrentlyBanned: true,
  })
  const zone = {
    type: 'Feature',
    geometry: { type: 'Polygon', coordinates: [[]] },
    properties: { isCurrentlyBanned: false },
  }
  expect(readBanZoneCollection({ type: 'FeatureCollection', features: [zone, {}] })).toMatchObject([
    { properties: { isCurrentlyBanned: false, fillColor: '#E53935' } },
  ])
  expect(readBanZoneCollection(zone)).toBeUndefined()
})
