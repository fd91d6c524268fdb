import { gcj02 } from '../../src/base/coordinates'
import { positionText } from '../../src/shared/positionText'

/** Where callers without a position are: every one of them has a local address here. */
export const home = positionText(gcj02)(process.env.HOME_POSITION) ?? gcj02(24.4798, 118.0894)
