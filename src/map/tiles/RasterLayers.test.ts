/*
 * Drives `RasterLayers` with a fake engine and reads back the base layer's opacity, to check that
 * the base map is hidden only while a history layer lies above it.
 */
import { expect, test } from 'vitest'
import { fallbackSource } from '../../shared/mapSource'
import { FakeEngine } from '../FakeEngine.testing'
import { RasterLayers } from './RasterLayers'

test('what an older picture lacks does not show the map of today', () => {
  const engine = new FakeEngine()
  const layers = new RasterLayers()
  const opacity = () => engine.layers.find(({ id }) => id.startsWith('main-map'))?.paint?.['raster-opacity']
  const history = { ...fallbackSource, tileUrl: '/2012/{z}/{x}/{y}' }
  layers.show(engine.asEngine, { base: fallbackSource, history })
  layers.hideBelowHistory()
  expect(opacity()).toBe(0)
  layers.show(engine.asEngine, { base: fallbackSource })
  expect(opacity()).toBe(1)
  // Without a history layer this changes nothing.
  layers.hideBelowHistory()
  expect(opacity()).toBe(1)
})
