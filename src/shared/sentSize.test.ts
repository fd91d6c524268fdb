/*
 * Checks the scale by the rounded sides that result from it.
 */
import { expect, test } from 'vitest'
import { sentScale } from './sentSize'

test.each([
  ['a photo', [4000, 3000], [2560, 1920]],
  ['a small one', [800, 600], [800, 600]],
  ['a long screenshot', [1080, 12_000], [1080, 12_000]],
  ['an endless one', [1170, 40_000], [684, 23_388]],
])('%s of %o goes up as %o', (_, [width = 0, height = 0], sent) => {
  // The last case is bound by the pixel limit: √(16,000,000 / 46,800,000) is about 0.585, and 1170
  // becomes 684.
  const scale = sentScale(2560, width, height)
  expect([width * scale, height * scale].map(Math.round)).toEqual(sent)
})
