import { oneOf } from '../base/readers'
import { preference } from './preferences'

/** Missing before the first record. "lost" until the user knows that the browser has cleared them. */
export const recordState = preference('record_state', oneOf('kept', 'lost'))
