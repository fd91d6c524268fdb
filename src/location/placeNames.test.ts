/*
 * Feeds readAddressAnswer with answers of different shapes, flat or nested, and compares the short
 * address, the full address and the city it makes of them.
 */
import { describe, expect, test } from 'vitest'
import { readAddressAnswer } from './placeNames'

describe('an address answer', () => {
  // Each row holds a title, the answer, and the expected short address, full address and city. An
  // empty list, '[]', 'null' or a blank counts as no name. Without a city the district takes its
  // place, as 陵水县 does, and a city equal to its province is written once: 上海市浦东新区.
  test.each([
    [
      'flat, with a placeholder for the address',
      { address: '[]', formattedAddress: ' 厦门市思明区环岛路 ', city: '厦门市', street: '环岛路' },
      ['厦门市环岛路', '厦门市思明区环岛路', '厦门市'],
    ],
    [
      'nested, without a city',
      {
        regeocode: {
          formatted_address: '海南省陵水县新村镇',
          addressComponent: { province: '海南省', city: [], district: '陵水县', township: '新村镇' },
        },
      },
      ['海南省陵水县新村镇', '海南省陵水县新村镇', '陵水县'],
    ],
    [
      'of a city that is its own province',
      { province: '上海市', city: '上海市', district: '浦东新区' },
      ['上海市浦东新区', '上海市浦东新区', '上海市'],
    ],
    [
      'with two streets',
      { district: '集美区', street: '石鼓路', addressComponent: { streetNumber: { street: '岑西路' } } },
      ['集美区石鼓路', '集美区石鼓路', '集美区'],
    ],
    [
      'with nothing readable',
      { province: 'null', city: {}, address: ' ' },
      ['未知位置', '未知位置', undefined],
    ],
  ])('%s', (_, answer, [short, full, city]) => {
    expect(readAddressAnswer(answer)).toMatchObject({ shortAddress: short, fullAddress: full })
    // Compared by itself because toMatchObject would demand that an undefined city exist as a
    // property, while toBe also accepts a missing one.
    expect(readAddressAnswer(answer).city).toBe(city)
  })
})
