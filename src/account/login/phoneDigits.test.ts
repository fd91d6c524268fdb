import { expect, test } from 'vitest'
import { phoneDigits } from './phoneDigits'

test.each([
  ['+86 138 0000 0001', '13800000001'],
  ['0086-138-0000-0001', '13800000001'],
  ['138 0000 0001 ', '13800000001'],
  ['138000000012', '13800000001'],
  // On the way to a whole number nothing is taken off.
  ['8613', '8613'],
])('%j is the number %s', (typed, digits) => {
  expect(phoneDigits(typed)).toBe(digits)
})
