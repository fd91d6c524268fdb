/*
 * Checks the sample places against the waters, the ban zones and the land that the map tiles draw,
 * so that a row added or moved carelessly fails here. Offenders are collected and compared with an
 * empty list, which makes a failure print them.
 */
import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import type { Wgs84 } from '../../../src/base/coordinates'
import { distanceToSegment } from '../../../src/shared/lines'
import { placeKind } from '../../../src/shared/placeKind'
import { allYear } from '../../../src/shared/season'
import { TileFrame, toPlane } from '../../tiles/frame'
import { fillFreshWater, landOn } from '../../tiles/ground/land'
import { banZones } from '../geography/banZones'
import { waterAt } from '../geography/waterAt'
import { lakes, rivers } from '../geography/waters'
import { samplePlaces } from './samplePlaces'

const spots = samplePlaces.filter(({ kind }) => kind === placeKind.spot || kind === placeKind.fishingGround)

test('nobody is sent to a place in or at a zone where fishing is forbidden all year', () => {
  const borders = banZones
    .filter(({ season }) => season === allYear)
    .flatMap(({ polygons }) => polygons.flat())
  // Measured in plain degrees: 300 / 111,000 is about 0.0027, some 300 metres north to south but
  // only about 270 east to west at 24.6° north.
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
  // A water missing from the geography under its name here makes the destructuring throw, before
  // anything is counted.
  const counts = open.map(name => {
    const { id } = [...lakes, ...rivers].find(water => water.name === name)!
    return spots.filter(({ position }) => waterAt(position)?.id === id).length
  })
  expect(Math.min(...counts)).toBeGreaterThanOrEqual(3)
})

test('whoever is led to a spot stands at the water’s edge as the map draws it', () => {
  const [size, around] = [64, 120]
  const landAround = ({ lng, lat }: Wgs84) => {
    const frame = TileFrame.around(toPlane(lng, lat), size, around / size)
    const pen = createCanvas(size, size).getContext('2d')
    landOn(frame).fill(pen, frame)
    // From here on drawing erases, so fresh water cuts holes into the land and what stays opaque
    // is dry ground.
    pen.globalCompositeOperation = 'destination-out'
    fillFreshWater(pen, frame)
    const opacity = pen.getImageData(0, 0, size, size).data.filter((_, i) => i % 4 === 3)
    return opacity.filter(value => value > 127).length / size ** 2
  }
  // Of 64 × 64 = 4096 pixels, 0 means water all round and 1 land all round; one pixel of the other
  // is enough to pass.
  const wrong = spots.filter(
    ({ kind, position }) => kind === placeKind.spot && [0, 1].includes(landAround(position)),
  )
  expect(wrong.map(({ name }) => name)).toEqual([])
})

test('every business has a phone number of its own', () => {
  // Places without a number drop out, or their empty strings would count as duplicates.
  const numbers = samplePlaces.flatMap(
    ({ about: { tel, contactPhone } }) => (tel || contactPhone || []) as string,
  )
  expect(numbers.filter((number, i) => numbers.indexOf(number) !== i)).toEqual([])
  // Without this, an empty list would pass as free of duplicates.
  expect(numbers.length).toBeGreaterThan(20)
})
