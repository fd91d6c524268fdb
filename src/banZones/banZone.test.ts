/*
 * Checks how zones from the server are read when parts are missing or unknown, and which notes on
 * seasons a given day brings.
 */
import { expect, test } from 'vitest'
import { seasonNotes } from '../shared/season'
import { banZoneFromProperties, readBanZoneCollection } from './banZone'

test('a ban zone of an unknown kind is provincial, and banned unless the server says otherwise', () => {
  expect(banZoneFromProperties({ typeCode: 'river' })).toMatchObject({
    typeCode: 'provincial',
    isCurrentlyBanned: true,
  })
  // One empty ring will do, as the reader looks only at the kind of shape and for a list of
  // coordinates.
  const zone = {
    type: 'Feature',
    geometry: { type: 'Polygon', coordinates: [[]] },
    properties: { isCurrentlyBanned: false },
  }
  // The empty object has no geometry and is left out, while the zone beside it stays. Without a
  // `typeCode` it gets the provincial colour.
  expect(readBanZoneCollection({ type: 'FeatureCollection', features: [zone, {}] })).toMatchObject([
    { properties: { isCurrentlyBanned: false, fillColor: '#E53935' } },
  ])
  expect(readBanZoneCollection(zone)).toBeUndefined()
})

// A ban is announced 14 days ahead: on January 18 for February 1, but not yet on the 17th. Its
// last day still counts, overlapping seasons join into one, and a ban all year needs no note.
test.each([
  [['02-01/08-31'], '2027-01-17', {}],
  [['02-01/08-31'], '2027-01-18', { from: '2月1日起禁钓' }],
  [['02-01/08-31'], '2027-02-01', { until: '至8月31日' }],
  [['02-01/08-31'], '2027-08-31', { until: '至8月31日' }],
  [['02-01/08-31'], '2027-09-01', {}],
  [['11-01/02-28'], '2027-12-24', { until: '至2月28日' }],
  [['02-01/05-31', '05-15/08-31'], '2027-03-01', { until: '至8月31日' }],
  [['01-01/12-31'], '2027-03-01', {}],
  [[], '2027-03-01', {}],
])('seasons %j on %s', (seasons, day, notes) => {
  expect(seasonNotes(seasons, day)).toEqual(notes)
})
