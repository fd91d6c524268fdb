import type { Position } from '../base/coordinates'
import { haversineMeters } from '../shared/distance'

/** Metres within which weather and city are the same. */
const sameCity = 3000

/** How many times as far from each other they lie. */
export const neighbourhoodsBetween = (a: Position, b: Position) =>
  Math.floor(haversineMeters(a, b) / sameCity)

export const isNear = (a: Position, b: Position) => haversineMeters(a, b) < sameCity

/** Metres. Fishing can be forbidden at the water's edge and allowed a few steps away. */
const sameShore = 50

export const isAtSameShore = (a: Position, b: Position) => haversineMeters(a, b) < sameShore

/** Metres within which an earlier forecast is better than none. */
const sameSky = 50_000

export const isUnderSameSky = (a: Position, b: Position) => haversineMeters(a, b) < sameSky
