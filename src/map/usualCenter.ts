import { gcj02 } from '../base/coordinates'

/** Where a map opens when the user's place is not known: the middle of Beijing. */
export const usualCenter = gcj02(39.9042, 116.4074)
