import type { Wgs84 } from '../../../src/base/coordinates'
import { type Setting, Sky } from './Sky'
import { skyAt } from './sampleSky'

/** The sample world's sky over any place, for tests without a server. */
export const testSky = (place: Wgs84, setting?: Setting) =>
  new Sky(place, { hourAt: time => skyAt(place, time) }, setting)
