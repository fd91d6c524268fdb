/*
 * Gives the readers loose values and compares what comes out, with `undefined` for what can't be
 * read. Tables cover the readers of single values; the tests after them combine readers into
 * records and lists, where one unreadable part must not cost more than it has to. Where it matters
 * what gets reported, the read runs inside `watchUnreadable`, which collects the names in an
 * array.
 */
import { describe, expect, test } from 'vitest'
import {
  eachOnce,
  jsonText,
  listOf,
  listOrNone,
  named,
  number,
  oneOf,
  optional,
  orElse,
  type Reader,
  record,
  tagTexts,
  text,
  watchUnreadable,
  wholeNumber,
  wholeRecord,
  yesNo,
} from './readers'

const missing = undefined

describe('single values', () => {
  // A bare `Number()` would turn '' into 0, '0x10' into 16 and `true` into 1; the reader tests the
  // text against a decimal pattern first, so these stay missing.
  test.each([
    ['2.50', 2.5],
    [' 1e3 ', 1000],
    [3.9, 3.9],
    ['', missing],
    ['--', missing],
    ['0x10', missing],
    [true, missing],
    [Number.NaN, missing],
    [null, missing],
  ])('number of %j is %j', (value, expected) => expect(number(value)).toBe(expected))

  // A number is cut towards zero, so -3.9 gives -3 and not -4, while a text with a fraction is
  // refused instead of cut.
  test.each([
    [-3.9, -3],
    ['42', 42],
    ['4.5', missing],
  ])('whole number of %j is %j', (value, expected) => expect(wholeNumber(value)).toBe(expected))

  // Any number but 0 says yes, yet of texts just "true", "false", "1" and "0" count. `null` stays
  // missing and does not become a no.
  test.each([
    [' TRUE ', true],
    ['0', false],
    [2, true],
    ['yes', missing],
    [null, missing],
  ])('yes or no of %j is %j', (value, expected) => expect(yesNo(value)).toBe(expected))

  test.each([
    [' 厦门 ', '厦门'],
    [12, '12'],
    [' null ', missing],
    ['  ', missing],
    [{}, missing],
  ])('text of %j is %j', (value, expected) => expect(text(value)).toBe(expected))
})

test('fields that hold something odd are named, those without a value are not', () => {
  // Fields are read in the order of this shape, which fixes the order of the reported names below.
  const readCatch = record({ id: text, weight: optional(number), place: optional(record({ lat: number })) })
  const odd: string[] = []
  const read = (value: unknown) =>
    watchUnreadable(
      () => readCatch(value),
      field => odd.push(field),
    )
  expect(read({ id: 1, weight: '', place: null })).toEqual({ id: '1' })
  expect(odd).toEqual([])
  // "3斤" and "north" hold something that is no number, so they are named, unlike the '' and `null`
  // of the read before. `lat` is required, so its failure makes the whole `place` unreadable;
  // being optional, `place` is then left out and the outer record survives.
  expect(read({ id: 1, weight: '3斤', place: { lat: 'north' } })).toEqual({ id: '1' })
  // `lat` comes before `place` because the inner record is read to its end before the outer field
  // is found to have failed.
  expect(odd).toEqual(['weight', 'lat', 'place'])
})

describe('records', () => {
  const readSpot = record({
    id: text,
    lng: named(['lon', 'lng'], number),
    depth: optional(number),
    kind: optional(named('type', oneOf('pier', 'beach'))),
    tags: orElse(listOf(text), []),
  })

  test('take numbers as text, other keys, and leave out what is missing', () => {
    // `lon` is null and thus passed over, so `lng` gives the number. `kind` is looked up under
    // "type", as `optional` keeps the keys of the reader that it wraps. The missing `tags` still
    // reach their reader, which falls back to the empty list.
    expect(readSpot({ id: 7, lon: null, lng: '118.1', depth: '--', type: 'pier' })).toEqual({
      id: '7',
      lng: 118.1,
      kind: 'pier',
      tags: [],
    })
  })

  test('one odd entry costs only itself', () => {
    // Entry 2 lacks the required `lng`, and `null` and 'x' are no records, so three of five drop
    // out. In entry 3 the same rule works one level down: the `null` tag goes and 'a' stays.
    const spots = listOf(readSpot)([
      { id: 1, lng: 1 },
      { id: 2 },
      null,
      'x',
      { id: 3, lng: 3, tags: ['a', null] },
    ])
    expect(spots?.map(spot => [spot.id, spot.tags])).toEqual([
      ['1', []],
      ['3', ['a']],
    ])
    expect(listOf(readSpot)({})).toBeUndefined()
  })

  test('a list ends at its bound, and says so', () => {
    const ends: string[] = []
    const read = (reader: Reader<string[]>) => {
      // 2191 lies between the usual bound of 1000 and `wholeRecord`, so the same list is cut by
      // one reader and kept whole by the other.
      const list = Array.from({ length: 2191 }, (_, i) => i)
      return watchUnreadable(
        () => reader(list),
        field => ends.push(field),
      )?.length
    }
    expect([read(listOf(text)), read(listOf(text, wholeRecord)), ends]).toEqual([
      1000,
      2191,
      ['第1000项以后'],
    ])
  })

  test('an answer without a list has an empty one, and anything else is none', () => {
    const read = listOrNone(text)
    // `null` and `undefined` are replaced by an empty list before reading; 'a' and {} are passed
    // on as they are and fail for not being arrays.
    expect([undefined, null, ['a'], 'a', {}].map(read)).toEqual([[], [], ['a'], undefined, undefined])
  })

  test('what an answer says twice is read once', () => {
    expect(tagTexts(['夜钓', null, '夜钓', ' 停车方便'])).toEqual(['夜钓', '停车方便'])
    // Keys are compared after reading: `text` makes '1' of both 1 and '1', so the third entry
    // counts as a repeat of the first and 'c' is dropped.
    const fish = eachOnce(listOf(record({ id: text, name: text })), ({ id }) => id)
    expect(
      fish([
        { id: 1, name: 'a' },
        { id: 2, name: 'b' },
        { id: '1', name: 'c' },
      ])?.map(({ name }) => name),
    ).toEqual(['a', 'b'])
  })

  test('a stored text that is no JSON is unreadable, not an error', () => {
    expect(jsonText(readSpot)('{"id":')).toBeUndefined()
    expect(jsonText(readSpot)('{"id":1,"lng":2}')?.lng).toBe(2)
  })
})
