/*
 * Runs a style through Vite's own preprocessing and expects pixels as rem: the 4px become 0.04rem,
 * and come after the composed lengths.
 */
import { preprocessCSS, resolveConfig } from 'vite'
import { expect, test } from 'vitest'

test('lengths follow the screen, also in styles that come from another file', async () => {
  const own = '.button { composes: reach from "./reach.module.css"; padding: 4px }'
  const config = await resolveConfig({}, 'build')
  const { code } = await preprocessCSS(own, 'src/common/theme/button.module.css', config)
  expect(code.match(/[\d.]+(px|rem)/g)).toEqual(['0.44rem', '0.44rem', '0.04rem'])
})
