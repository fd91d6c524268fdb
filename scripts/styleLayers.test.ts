/*
 * Preprocesses a style of src/tides that composes one of src/common, and expects each in its own
 * folder's layer, the composed one first, although only one file was handed in.
 */
import { preprocessCSS, resolveConfig } from 'vite'
import { expect, test } from 'vitest'

test('styles lie in the layer of their own room, also where another room takes them over', async () => {
  const own = '.button { composes: reach from "../common/theme/reach.module.css"; position: fixed }'
  const config = await resolveConfig({}, 'build')
  const { code } = await preprocessCSS(own, 'src/tides/button.module.css', config)
  expect(code.match(/@layer \w+|position: \w+/g)).toEqual([
    '@layer common',
    'position: relative',
    'position: absolute',
    '@layer tides',
    'position: fixed',
  ])
})
