import { expect, it } from 'vitest'
import { gcj02 } from '../../common/coordinates'
import type { MapPlace } from '../place'
import { neighboursOf, pictureUrls } from './placeRecords'

it('finds each picture once, in whatever form it came', () => {
  const list = [
    'https://a.cn/1.png',
    { url: '', pic: '/2.png' },
    ' //b.cn/3.png ',
    { pic: 'https://a.cn/1.png' },
    4,
    null,
  ]
  expect(pictureUrls(list)).toEqual(['https://a.cn/1.png', 'https://b.cn/3.png'])
  expect(pictureUrls('none')).toEqual([])
})

it('leads to the places around, but not to itself or to one without an id', () => {
  const market: MapPlace = {
    id: '1',
    placeType: 18,
    name: '八市',
    position: gcj02(24, 118),
    source: 'search',
    properties: {},
  }
  const found = neighboursOf(market, [{ id: 1 }, { name: '没有编号' }, 'odd', { id: 2, lat: '25' }], '菜市场')
  expect(found).toHaveLength(1)
  expect(found[0]).toMatchObject({
    id: '2',
    name: '菜市场',
    position: { lat: 25, lng: 118 },
    source: 'wet-market-nearby',
  })
})
