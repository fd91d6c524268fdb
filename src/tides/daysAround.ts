import { addDays } from '../common/days'

/** Yesterday to five days ahead. */
export const daysAround = (now: Date) => Array.from({ length: 7 }, (_, i) => addDays(now, i - 1))
