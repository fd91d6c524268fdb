/*
 * Stores places through one `Places`, sets the recorded table version to 1, and compares what a
 * second `Places` reads from the same database.
 */
import { expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { type PlaceKind, placeKind } from '../../src/shared/placeKind'
import { Database } from '../database'
import { type AboutPlace, Places } from './places'

test('places that were stored under the old names of their facts keep them', () => {
  const database = new Database()
  const before = new Places(database)
  const add = (kind: PlaceKind, about: AboutPlace) =>
    before.add({ kind, name: '', position: wgs84(24, 118), address: '', about })
  add(placeKind.shop, { pictures: ['/a.jpg'], phone: '0592-1' })
  add(placeKind.fishingGround, { phone: '0592-2', fishingGround: { rule: '限钓一竿', tagList: ['夜钓'] } })
  add(placeKind.shop, {})
  database.run("UPDATE table_versions SET version = 1 WHERE name = 'places'")
  // `all` reads by id, and places added without an id get rising ones, so the expected facts stand
  // in the order of the `add` calls above.
  expect(new Places(database).all().map(({ about }) => about)).toEqual([
    { picList: ['/a.jpg'], tel: '0592-1' },
    { contactPhone: '0592-2', rule: '限钓一竿', tagList: ['夜钓'] },
    {},
  ])
})
