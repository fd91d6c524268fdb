/*
 * Checks that a maps.json in the data folder decides which maps a running server offers, and that
 * a faulty one is refused with a SetupError that says what is wrong. Both tests write to the same
 * file in one temporary folder, so each case writes its own text before reading and they can't run
 * side by side.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { readMapSources } from '../../src/shared/mapSource'
import { SetupError } from '../SetupError'
import { startTestServer } from '../server.testing'
import { readMapsFile } from './mapsFile'

const dataFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(dataFolder, { recursive: true }))
const write = (text: string) => writeFileSync(join(dataFolder, 'maps.json'), text)

/**
 * Leaves out tileType, both zooms and tileSize, so the usual values have to fill them in.
 */
const pictures = {
  name: '卫星影像',
  tileUrl: 'https://t{serverpart}.tiles.example/standard/{z}/{x}/{y}',
  hostStart: 1,
  hostEnd: 2,
  coordinateType: 'wgs84',
  sourcesNum: '© 测绘',
}
const roads = { ...pictures, name: '路网', tileUrl: 'https://tiles.example/roads/{z}/{x}/{y}', tileType: 2 }

test('the maps of the file take the place of all drawn ones', async () => {
  write(JSON.stringify([pictures, roads]))
  const server = await startTestServer({ dataFolder, sampleWorld: false })
  const { id } = server.users.arrive('phone', '13900000009').user
  const user = server.angler(id)
  await user.post('/v1/fisherMap/saveMap', { ...pictures, name: '我的' })
  for (const [caller, names] of [
    [server.guest, ['卫星影像', '路网']],
    [user, ['卫星影像', '路网', '我的']],
  ] as const) {
    const sources = readMapSources((await caller.get('/v2/fisherMap/defaultMap')).data)!
    expect(sources.map(({ name }) => name)).toEqual(names)
    expect(sources.slice(0, 2)).toMatchObject([pictures, roads])
    // The logo is a tile at zoom 12, the smaller of 12 and the usual zoomMax 18, from host 2. Its
    // row is left open.
    expect(sources[0]!.logo).toMatch(/^https:\/\/t2\.tiles\.example\/standard\/12\/3391\/\d+$/)
  }
  const answerOf = async (url: string) => (await server.app.inject({ url })).json()
  expect(await answerOf('/tiles/history?lat=24&lon=118')).toEqual([])
  const { tiles, sourcesNum } = await answerOf('/cloud-map/ground.json')
  expect([tiles[1], sourcesNum]).toEqual(['https://t2.tiles.example/standard/{z}/{x}/{y}', '© 测绘'])
  await server.close()
})

// Each row has the file's text and a part of the message. An empty list and one with roads alone
// fail for the same reason: no map of tileType 0. JSON.stringify drops an undefined sourcesNum, so
// the last row stands for a missing field.
test.each([
  ['{', 'no list of maps'],
  ['[]', '"tileType" 0'],
  [JSON.stringify([roads]), '"tileType" 0'],
  [JSON.stringify([pictures, { ...roads, coordinateType: 'WGS' }]), 'map 2 ("路网"), "coordinateType"'],
  [JSON.stringify([{ ...pictures, tileUrl: 'https://{s}.tiles.example/{z}/{x}/{y}' }]), '"tileUrl"'],
  [JSON.stringify([{ ...pictures, zoommax: 12 }]), 'has "zoommax"'],
  [JSON.stringify([{ ...pictures, zoomMin: 12, zoomMax: 5 }]), '"zoomMin" is above'],
  [JSON.stringify([{ ...pictures, sourcesNum: undefined }]), '"sourcesNum"'],
])('%s is refused in words', (text, words) => {
  write(text)
  expect(() => readMapsFile(dataFolder)).toThrow(SetupError)
  expect(() => readMapsFile(dataFolder)).toThrow(words)
})
