import type { Wgs84 } from '../../../src/base/coordinates'
import type { Ground } from '../../../src/shared/sky/danger'
import { Sky } from './Sky'
import { skyAt } from './sampleSky'

/** The sample world's sky over any place, for tests without a server. */
export const testSky = (place: Wgs84, ground?: Ground) =>
  new Sky(place, { hourAt: time => skyAt(place, time) }, ground)
