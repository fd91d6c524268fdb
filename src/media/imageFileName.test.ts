/*
 * Checks that `imageFileName` adds an ending taken from the first bytes, and keeps a name that has
 * one, even where the bytes disagree.
 */
import { expect, test } from 'vitest'
import { imageFileName } from './imageFileName'

/**
 * A string gives one byte for each ASCII letter, a number gives itself.
 */
const bytes = (...parts: (number | string)[]) =>
  new Uint8Array(parts.flatMap(part => (typeof part === 'string' ? [...Buffer.from(part)] : part)))

// `RIFF` alone is not enough for WebP: the last two rows, with another word at byte 8 or cut off
// before it, fall back to `jpg`.
test.each([
  ['png', bytes(0x89, 'PNG', 13, 10)],
  ['jpg', bytes(0xff, 0xd8, 0xff, 0xe0)],
  ['webp', bytes('RIFF', 1, 2, 3, 4, 'WEBP')],
  ['jpg', bytes('RIFF', 1, 2, 3, 4, 'WAVE')],
  ['jpg', bytes('RIFF', 1, 2)],
])('a picture is a %s by its first bytes', async (format, picture) => {
  expect(await imageFileName('report_1', new Blob([picture]))).toBe(`report_1.${format}`)
  expect(await imageFileName('report_1.PNG', new Blob([picture]))).toBe('report_1.PNG')
})
