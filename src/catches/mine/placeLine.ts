/*
 * Writes a position as latitude and longitude with two decimals, or a dash without one.
 */
import type { Position } from '../../base/coordinates'
import { dash } from '../../common/format'

/** "24.45N / 118.07E" */
export const placeLine = (position?: Position): string =>
  position ? `${side(position.lat, 'N', 'S')} / ${side(position.lng, 'E', 'W')}` : dash

/**
 * The letter carries the sign: -33.868 becomes "33.87S". Zero counts as N or E.
 */
const side = (degrees: number, above: string, below: string) =>
  `${Math.abs(degrees).toFixed(2)}${degrees < 0 ? below : above}`
