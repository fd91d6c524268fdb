/*
 * Feeds raw server answers, many of them odd, to the readers of waters and points and checks the
 * map features made from the results. What the cases share is that one bad entry or value must not
 * cost the good ones beside it. The last test checks that the icon lookup for places declines
 * names that are not its own.
 */
import { describe, expect, test } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { myLocationFeature } from '../../map/myLocationFeature'
import { pointOnMap, readPointGroups } from './pointFeature'
import { pointIcon } from './pointIcons'
import { readWaterAnswer, waterMarker, waterShape } from './waterFeature'

describe('waters', () => {
  const geometry = {
    type: 'LineString',
    coordinates: [
      [118, 24],
      [118.1, 24.1],
    ],
  }
  // Wraps one entry as the server would and returns what was read of it, or undefined if nothing
  // was.
  const read = (properties: object, shape: object | null = geometry) =>
    readWaterAnswer('line')({ features: [{ properties, geometry: shape }] })?.[0]

  // Flags and counts may come as numbers or texts. 'yes' is not understood, so it falls back to
  // false and the water keeps its small dot.
  test.each([
    ['no activity', {}, 'syXiao'],
    ['a visit', { check30day: 1 }, 'heliu'],
    ['a catch, as a text', { catch30day: 'TRUE' }, 'heliu'],
    ['counted catches', { catchNum: '3' }, 'heliu'],
    ['an odd value', { catch30day: 'yes' }, 'syXiao'],
  ])('%s decides the marker', (_, catch_record, icon) => {
    // The longitude is a text on purpose: were it not read as a number, there would be no center
    // and thus no marker.
    const water = read({ id: 1, center_lat: 24, center_lon: '118', catch_record })!
    expect(waterMarker(water, false)[0]?.properties).toMatchObject({ displayIcon: icon })
  })

  test('a plain list gives markers without shapes; without a centre there is no marker', () => {
    // With no features in the answer, the reader turns to the list under data. The class 'AREA '
    // wins over the 'line' that was asked for, despite its capitals and the space.
    const [lake, unplaced] = readWaterAnswer('line')({
      success: true,
      data: [
        { water_id: 'a', geomClass: 'AREA ', waterName: '湖', center_lat: 24, center_lon: 118 },
        { id: 2 },
      ],
    })!
    expect(lake).toMatchObject({ id: 'a', name: '湖', geomClass: 'area' })
    expect([waterShape(lake!, false), waterMarker(lake!, false)].map(drawn => drawn.length)).toEqual([0, 1])
    expect(waterMarker(unplaced!, false)).toEqual([])
  })

  test('odd and repeated entries cost no other', () => {
    const entry = (id: unknown) => ({ properties: { id }, geometry })
    // The number 1 and the text '1' become the same id, so one water remains of them; the entries
    // without a usable id drop out. Five entries leave two.
    const waters = readWaterAnswer('line')({ features: [entry(1), entry('1'), entry(null), 'odd', entry(2)] })
    expect(waters?.map(({ id }) => id)).toEqual(['1', '2'])
    expect(readWaterAnswer('line')('odd')).toBeUndefined()
  })
})

test('points bear the pictures of their type; an odd one is left out', () => {
  const place = { id: 5, name: '点', lat: 24, lon: 118 }
  // Of four places two remain: one lacks its latitude, and another is lost with its whole group,
  // which names no type.
  const points = readPointGroups([
    { type: 17, geoData: [place, { ...place, lat: null }] },
    { type: 19, geoData: [{ ...place, icon: 7 }] },
    { geoData: [place] },
  ])!
  const drawn = points.map(point => pointOnMap(point, true).properties)
  expect(drawn).toMatchObject([
    { key: '17.5', displayIcon: 'yujudian', displayIconSmall: 'yjdXiao', active: 'true' },
    { displayIcon: 'tag5', displayIconSmall: 'tag5' },
  ])
})

test('the mark of the user himself, which points where he looks, is drawn by no picture of a place', () => {
  // Both forms of the mark are tried, without a heading and with one.
  const marks = [undefined, 90].map(heading => myLocationFeature(gcj02(24, 118), heading).properties?.icon)
  expect(marks.map(pointIcon)).toEqual([undefined, undefined])
})
