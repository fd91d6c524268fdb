/*
 * Pins down the exact text and digests that signing rests on, since a signature matches only if
 * both sides build the same.
 */
import { expect, test } from 'vitest'
import { canonicalQuery, mergeFields, valuesSignature } from './signature'

// Names come out sorted, a list repeats its name, and null is dropped even inside a list. Half a
// surrogate pair turns into U+FFFD.
test.each([
  [{}, ''],
  [{ b: [2, 1], a: 'x y' }, 'a=x%20y&b=1&b=2'],
  [
    { '潮 汐': "!'()*~-_.", gone: null, never: undefined, some: [null, 0] },
    'some=0&%E6%BD%AE%20%E6%B1%90=%21%27%28%29*~-_.',
  ],
  [
    { yes: true, no: false, plus: 'a+b&c=d', half: 'x\ud800' },
    'half=x%EF%BF%BD&no=false&plus=a%2Bb%26c%3Dd&yes=true',
  ],
])('%j as canonical text', (fields, text) => {
  expect(canonicalQuery(fields)).toBe(text)
})

test('a form field keeps the values that the query has under the same name', () => {
  // `b` is in both, so its values become texts, the query's first; `a` stays a number.
  expect(mergeFields({ a: 1, b: [1, 2] }, { b: 3, c: 'x' })).toEqual({ a: 1, b: ['1', '2', '3'], c: 'x' })
})

test('the older signature leaves out what is empty, but not what is false', () => {
  const secret = 'abcdefghijklmnopqrstuvwxyz0123'
  const sign = (fields: object) => valuesSignature({ ...fields }, secret)
  // Names don't count and 0 is as good as empty: both sides sign just 2 and "x".
  expect(sign({ a: 2, b: 'x', c: 0, d: '', e: null })).toBe(sign({ z: 'x', y: 2 }))
  expect(sign({ a: false })).not.toBe(sign({}))
  // SHA-1 of the hexadecimal MD5 of "1&2&abcdefghijklmnopqrstuvwxyz0123"
  expect(sign({ b: 2, a: 1 })).toBe('459cdddfb4b98c70d75a27dd3e2cd8585304eb50')
})
