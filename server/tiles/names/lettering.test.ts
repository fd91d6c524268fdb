/*
 * Checks the names worked out for whole zooms, with and without the app's own over them: their
 * boxes stay apart, and expected ones are there or left out.
 */
import { expect, test } from 'vitest'
import { letteringOf } from './lettering'

test.each(
  [4, 7, 10, 13, 16].flatMap(
    zoom =>
      [
        [zoom, false],
        [zoom, true],
      ] as const,
  ),
)(
  'no two names lie across each other at zoom %i (under the app: %s), and the home town has its own',
  (zoom, underApp) => {
    const { names } = letteringOf(zoom, underApp)
    // In order of left edges, the search can stop at the first name that begins beyond this one.
    const byLeft = names.toSorted((a, b) => a.left - b.left)
    byLeft.forEach((name, i) => {
      for (const other of byLeft.slice(i + 1)) {
        if (other.left > name.left + name.width) break
        const apart = other.top >= name.top + name.height || name.top >= other.top + other.height
        expect(apart, `${name.text} and ${other.text}`).toBe(true)
      }
    })
    // City names end at zoom 12, so from 13 on an island stands in.
    const home = zoom < 5 ? '福州' : zoom < 13 ? '厦门' : '鼓浪屿'
    expect(names.map(({ text }) => text)).toContain(home)
  },
)

test('the tiles leave to the app what it writes itself, and room for it', () => {
  const written = (underApp: boolean) => letteringOf(14, underApp).names.map(({ text }) => text)
  // Beside the harbour lies a fishing spot with a long name.
  const names = ['筼筜湖', '沙坡尾避风坞']
  // Without this, their absence below would prove nothing.
  expect(written(false)).toEqual(expect.arrayContaining(names))
  for (const name of names) expect(written(true)).not.toContain(name)
})
