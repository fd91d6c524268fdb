import { gcj02 } from '../../src/base/coordinates'

const [lat = 0, lng = 0] = (process.env.HOME_POSITION ?? '24.4798,118.0894').split(',').map(Number)

/** Where callers without a position are: every one of them has a local address here. "lat,lng" in the setting. */
export const home = gcj02(lat, lng)
