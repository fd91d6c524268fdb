/*
 * Checks the level that a species book earns, how many more species the next level needs, and
 * which raw values unlock a species. The books go through the real reader first.
 */
import { expect, test } from 'vitest'
import { levelOf, readCollectionBook } from './collectionBook'

/**
 * Ids must differ within a list, or the reader would drop the repeats and shrink the total.
 */
const species = (count: number) => Array.from({ length: count }, (_, id) => ({ fish: { id: id + 1 } }))

test.each([
  [0, 40, { level: 0, needed: 1 }],
  [1, 40, { level: 1, needed: 5 }],
  [5, 40, { level: 1, needed: 1 }],
  [6, 40, { level: 2, needed: 10 }],
  [16, 40, { level: 3, needed: 12 }],
  [32, 40, { level: 4, needed: 4 }],
  [36, 40, { level: 5, needed: undefined }],
  [0, 0, { level: 0, needed: 0 }],
])('%i of %i species', (caught, all, level) => {
  const book = readCollectionBook({
    existFishNum: caught,
    rareFishNum: '0',
    generalList: species(all * 0.75),
    rarelList: species(all * 0.25),
  })!
  expect(levelOf(book)).toEqual(level)
})

test('only true and 1 unlock', () => {
  // The text '1' does not unlock, unlike the number.
  const unlock = [true, 1, 2, '1', null]
  const { common } = readCollectionBook({
    generalList: unlock.map((unlock, id) => ({ unlock, num: 3.9, fish: { id } })),
  })!
  expect(common.map(each => each.unlock)).toEqual([true, true, false, false, false])
})
