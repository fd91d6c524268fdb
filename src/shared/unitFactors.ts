import { rounded } from '../base/numbers'
import { map, number } from '../base/readers'

/**
 * The app and its server reckon in m/s, metres, pascals and fractions. What is better said in another unit names it,
 * as in `40 * kmh`; what an answer has in another one is turned where it is read and written, and nowhere else.
 */
export const kmh = 1 / 3.6
export const km = 1000
export const cm = 0.01
export const hPa = 100
export const percent = 0.01

/** For a number that an answer has in this unit. */
export const numberIn = (unit: number) => map(number, value => value * unit)

/** How many km/h, kilometres or hectopascals something is, as answers have it. */
export const valueIn = (unit: number, value: number, decimals = 4) => rounded(value / unit, decimals)
