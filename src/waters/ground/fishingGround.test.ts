/*
 * Checks that readFishingGround copes with an empty answer and with odd values.
 */
import { expect, test } from 'vitest'
import { readFishingGround } from './fishingGround'

test('a fishing ground opens however little the answer tells, and nothing is made up', () => {
  // toEqual ignores keys that are undefined, so this lists just the fields with a fallback.
  expect(readFishingGround({})).toEqual({
    photos: [],
    commentNum: 0,
    tags: [],
    checkInNum: 0,
    claimed: false,
    catches: [],
  })
  // Blank text and the word null in any case count as missing, numbers may come as text, and 7.9
  // is cut to 7.
  const odd = {
    name: ' NULL ',
    address: 'null',
    picList: [null, '', 'null', ' /a.jpg '],
    rating: '4.5',
    commentNum: 7.9,
    claimStatus: 'TRUE',
    lat: null,
    lon: 'x',
    contactPhone: '  ',
    checkInNum: '12',
    tagList: ['夜钓', null],
  }
  const ground = readFishingGround(odd)
  expect(ground).toMatchObject({ rating: 4.5, commentNum: 7, claimed: true, checkInNum: 12, tags: ['夜钓'] })
  // Of four entries one is left. Only its end is compared, since the reader may put an address
  // before the path.
  expect(ground?.photos).toEqual([expect.stringMatching(/\/a\.jpg$/)])
  for (const key of ['name', 'address', 'phone', 'position'] as const) {
    expect(ground?.[key], key).toBeUndefined()
  }
})
