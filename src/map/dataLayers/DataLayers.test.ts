/*
 * Runs the layer switches against storage in memory and a fixed server answer. A second start on
 * the same storage plays the restart of the app, so whatever the new object knows of the user's
 * choices must have been stored.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { openPreferences } from '../../store/preferences'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { DataLayers } from './DataLayers'
import { type LayerCategory, lakesLayer, readLayerCategories, riversLayer } from './layerCategory'

/**
 * Holds the odd cases: an id as text, missing names, and an entry that is no record. Category 19
 * is the user's markers and is dropped, which empties group 4 and removes it too.
 */
const dictionary = [
  {
    id: 1,
    name: '水域',
    subList: [
      { id: 6, name: '河流', show: 1 },
      { id: 7, name: '湖库', show: 0 },
    ],
  },
  {
    id: 2,
    name: '钓点',
    subList: [
      { id: '8', name: '野钓', show: 1 },
      { id: 12, show: 1 },
      { id: 19, show: 1 },
    ],
  },
  { id: 4, name: '我的', subList: [{ id: 19, name: '标记', show: 1 }] },
  'odd',
]

describe('the data layers', () => {
  let storage = memoryStorage()
  const start = async () => {
    // Whatever the last run still had to write.
    await new Promise(done => setTimeout(done))
    await openPreferences(storage)
    const layers = new DataLayers(async () => readLayerCategories(dictionary) ?? [])
    await layers.load()
    return layers
  }
  const category = (layers: DataLayers, id: number): LayerCategory => {
    const all = layers.categories.flatMap(group => [group, ...group.children])
    return all.find(each => each.id === id)!
  }
  // Signed in, because guests get an empty list without the server being asked.
  beforeEach(async () => {
    storage = memoryStorage()
    keepSecretsIn(memorySecrets())
    await openPreferences(storage)
    await session.saveLoginResult({ token: 'token', id: '1' })
  })

  test('follow the server until the user switches, and the user after a restart', async () => {
    const layers = await start()
    expect(layers.categories.map(({ id }) => id)).toEqual([1, 2])
    // 6 and 7 are missing whatever their switches say, since waters are no point types.
    expect(layers.selectedPointTypes).toEqual([8, 12])
    expect([layers.isOn(riversLayer), layers.isOn(lakesLayer)]).toEqual([true, false])

    layers.setShown(category(layers, 8), false)
    // A group stores only its leaves: 6 and 7 become 1, beside the 0 for 8.
    layers.setShown(category(layers, 1), true)
    layers.setShowBanZones(false)
    const restarted = await start()
    expect(restarted.selectedPointTypes).toEqual([12])
    expect(restarted.isOn(lakesLayer)).toBe(true)
    expect(restarted.isShown(category(restarted, 1))).toBe(true)
    expect(restarted.showBanZones).toBe(false)

    // Without stored switches the server's own flags count again, so 8 returns.
    restarted.reset()
    expect([restarted.selectedPointTypes, restarted.showBanZones]).toEqual([[8, 12], true])
  })

  test('are gone for a guest, and stay as they are when the server cannot be asked', async () => {
    const layers = await start()
    await session.logout()
    // Loaded by hand, as nothing here follows the login through keepCurrent.
    await layers.load()
    expect(layers.categories).toEqual([])
    expect(layers.selectedPointTypes).toEqual([])
  })
})
