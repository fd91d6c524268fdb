import { expect, test } from 'vitest'
import { allYear } from '../../../src/banZones/season'
import { distanceToSegment } from '../../../src/common/lines'
import { placeKind } from '../../../src/common/placeKind'
import { banZones } from '../geography/banZones'
import { waterAt } from '../geography/waterAt'
import { lakes, rivers } from '../geography/waters'
import { samplePlaces } from './samplePlaces'

const spots = samplePlaces.filter(({ kind }) => kind === placeKind.spot || kind === placeKind.fishingGround)

test('nobody is sent to a place in or at a zone where fishing is forbidden all year', () => {
  const borders = banZones
    .filter(({ season }) => season === allYear)
    .flatMap(({ polygons }) => polygons.flat())
  const isAtBorder = ({ lat, lng }: { lat: number; lng: number }) =>
    borders.some(line =>
      line.some((point, i) => i > 0 && distanceToSegment([lng, lat], line[i - 1]!, point) < 300 / 111_000),
    )
  const closed = ['筼筜湖', '湖边水库', '汀溪水库', '石兜水库']
  const wrong = spots.filter(
    ({ position }) => isAtBorder(position) || closed.includes(waterAt(position)?.name ?? ''),
  )
  expect(wrong.map(({ name }) => name)).toEqual([])
})

test('the waters round home have three spots or more', () => {
  const open = ['杏林湾', '马銮湾', '东坑湾', '坂头水库', '竹坝水库', '西溪', '东溪', '九龙江', '晋江']
  const counts = open.map(name => {
    const { id } = [...lakes, ...rivers].find(water => water.name === name)!
    return spots.filter(({ position }) => waterAt(position)?.id === id).length
  })
  expect(Math.min(...counts)).toBeGreaterThanOrEqual(3)
})

test('every business has a phone number of its own', () => {
  const numbers = samplePlaces.flatMap(
    ({ about: { tel, contactPhone } }) => (tel || contactPhone || []) as string,
  )
  expect(numbers.filter((number, i) => numbers.indexOf(number) !== i)).toEqual([])
  expect(numbers.length).toBeGreaterThan(20)
})
