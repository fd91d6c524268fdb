import { expect, test } from 'vitest'
import { letteringOf } from './lettering'

test.each([4, 7, 10, 13, 16])(
  'no two names lie across each other at zoom %i, and the home town has its own',
  zoom => {
    const { names } = letteringOf(zoom)
    const byLeft = names.toSorted((a, b) => a.left - b.left)
    byLeft.forEach((name, i) => {
      for (const other of byLeft.slice(i + 1)) {
        if (other.left > name.left + name.width) break
        const apart = other.top >= name.top + name.height || name.top >= other.top + other.height
        expect(apart, `${name.text} and ${other.text}`).toBe(true)
      }
    })
    const home = zoom < 5 ? '福州' : zoom < 13 ? '厦门' : '鼓浪屿'
    expect(names.map(({ text }) => text)).toContain(home)
  },
)
