/*
 * Checks how entries for map sources are read, turned into server addresses and chosen for
 * display. Each test builds its entries from one small valid one and changes only the fields that
 * matter to it.
 */
import { describe, expect, test } from 'vitest'
import {
  baseMapsOf,
  expandTileUrls,
  matchRoadNetworkOverlay,
  pickDefaultBaseMap,
  readMapSource,
  readMapSources,
} from './mapSource'

const address = 'https://t{serverpart}.tiles.example/{z}/{x}/{y}.png'
const entry = (change: object = {}) => ({ id: 1, tileUrl: address, ...change })

describe('map sources', () => {
  test('take nothing that could not be drawn', () => {
    // Each change spoils one field of a valid entry, so each must be refused for its own reason;
    // the fifth address has all its places but a port that is no number.
    const odd = [
      { tileUrl: 'https://tiles.example/{z}/{x}.png' },
      { tileUrl: 'javascript:alert("{x}{y}{z}")' },
      { tileUrl: 'file:///etc/{x}/{y}/{z}' },
      { tileUrl: '//tiles.example/{z}/{x}/{y}.png' },
      { tileUrl: 'https://{x}{y}{z}:port/' },
      { tileUrl: 42 },
      { tileType: 3 },
      { tileSize: 'large' },
      { type: 'vector' },
    ]
    expect(readMapSources(odd.map(entry))).toEqual([])
    expect(readMapSource(entry({ tileUrl: '/tiles/satellite/{z}/{x}/{y}.jpg' }))?.zoomMax).toBe(18)
    expect(readMapSource(entry({ type: '', zoomMax: 99 }))).toMatchObject({ type: 'raster', zoomMax: 24 })
  })

  test('have an address for each of their numbered servers', () => {
    const servers = (hostStart?: number, hostEnd?: number) =>
      expandTileUrls(readMapSource(entry({ hostStart, hostEnd }))!).map(url => url[9])
    // Equal bounds, also when both are missing, give server 3; reversed ones give the first.
    expect([servers(1, 4), servers(), servers(5, 5), servers(4, 1)]).toEqual([
      ['1', '2', '3', '4'],
      ['3'],
      ['3'],
      ['4'],
    ])
  })

  test('begin with the satellite map of the least number, and with roads that fit it', () => {
    const sources = readMapSources([
      entry({ id: '1790000000100071001', name: '卫星影像' }),
      entry({ id: 30, name: '卫星影像', coordinateType: 'WGS-84' }),
      entry({ id: 2, name: '标准地图' }),
      entry({ id: 5, name: '路网', tileType: 2 }),
      entry({ id: 6, name: '路网', tileType: 2, coordinateType: 'wgs84' }),
    ])!
    const base = pickDefaultBaseMap(baseMapsOf(sources))!
    // Number 2 is smaller but no satellite map. As plain text "179…" would come before "30", so
    // ids must compare as numbers.
    expect(base.id).toBe('30')
    const roads = sources.filter(source => source.tileType === 2)
    // "WGS-84" and "wgs84" read as the same system, which network 5 doesn't share.
    expect(matchRoadNetworkOverlay(base, roads)?.id).toBe('6')
    expect(matchRoadNetworkOverlay(base, roads.slice(0, 1))).toBeUndefined()
  })
})
