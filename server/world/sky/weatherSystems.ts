import { hourMs } from '../../../src/base/chinaTime'
import { clamp } from '../../../src/base/numbers'
import { hPa, kmh } from '../../../src/shared/unitFactors'
import { step } from '../smooth'
import { type SkyPlace, summerness } from './climate'
import { noise } from './noise'

/** Highs and lows, showers and gaps wander east by this many degrees of longitude an hour. */
export const drift = 0.32

/** Smooth noise with features of `size` degrees that live for about `life` hours while they wander. */
function wandering({ lat, lng }: SkyPlace, time: Date, size: number, life: number, seed: number): number {
  const hours = time.getTime() / hourMs
  const x = (lng - drift * hours) / size
  const y = lat / size
  // Each turned its own way, so that no straight edges add up.
  const cos = Math.cos(seed)
  const sin = Math.sin(seed)
  return noise(cos * x + sin * y, cos * y - sin * x, hours / life + seed * 0.37, seed)
}

/** Departure from the season's air pressure in hPa. */
function pressureAnomaly(place: SkyPlace, time: Date): number {
  const strength = 6 + 7 * step(15, 45, Math.abs(place.lat))
  return strength * (wandering(place, time, 16, 130, 11) + 0.35 * wandering(place, time, 7, 60, 12))
}

/** Pressure at sea level in pascals: high in winter, low in summer, with a small tide of its own twice a day. */
export function pressureAt(place: SkyPlace, time: Date): number {
  const season = summerness(place, time, 20) * 8 * step(5, 35, Math.abs(place.lat))
  const tide = Math.cos(((time.getTime() / hourMs + place.lng / 15 - 10) / 12) * 2 * Math.PI)
  return (1013.5 - season + pressureAnomaly(place, time) + tide * 0.9) * hPa
}

/** 0 for dry, settled air, 1 for a soaking low; about 0.5 as a rule. */
export function wetness(place: SkyPlace, time: Date): number {
  const wetSeason = summerness(place, time, place.lat > 33 ? 35 : -5)
  const season = (0.05 + 0.06 * step(18, 40, Math.abs(place.lat))) * wetSeason
  const dryNorth = 0.07 * step(30, 42, place.lat)
  const systems = 0.42 * wandering(place, time, 11, 90, 21) + 0.2 * wandering(place, time, 4, 30, 22)
  return clamp(0.47 + season - dryNorth + systems - pressureAnomaly(place, time) * 0.011, 0, 1)
}

/** Warmer or colder air from elsewhere, in °C; winters change most. */
export function airMass(place: SkyPlace, time: Date): number {
  const strength = (3.2 - 1.4 * summerness(place, time)) * step(10, 28, Math.abs(place.lat))
  return strength * 1.5 * wandering(place, time, 14, 110, 41)
}

/** Single showers and gaps within a system, -1..1. */
export function showers(place: SkyPlace, time: Date): number {
  return clamp(wandering(place, time, 1.6, 7, 31) + 0.5 * wandering(place, time, 0.6, 4, 32), -1, 1)
}

/** How thick the cloud is at a place, compared with the cover around it, about -1..1; for pictures from above. */
export function cloudTexture(place: SkyPlace, time: Date): number {
  return wandering(place, time, 1.1, 9, 51) + 0.6 * wandering(place, time, 0.45, 6, 52)
}

/** The wind's way east and north in m/s: round highs and lows, on top of the season's monsoon. */
export function windVector(place: SkyPlace, time: Date): { east: number; north: number } {
  const half = 0.5
  const at = (lat: number, lng: number) => pressureAnomaly({ lat, lng }, time)
  const northward = at(place.lat + half, place.lng) - at(place.lat - half, place.lng)
  const eastward = at(place.lat, place.lng + half) - at(place.lat, place.lng - half)
  const turn = place.lat < 0 ? -1 : 1
  const monsoon = summerness(place, time, 25)
  // Friction lets the air stray from its circle towards the low.
  return {
    east: (-northward * 7.5 * turn - eastward * 3.5 + (monsoon > 0 ? 3 * monsoon : 8 * monsoon)) * kmh,
    north: (eastward * 7.5 * turn - northward * 3.5 + (monsoon > 0 ? 7 * monsoon : 9 * monsoon)) * kmh,
  }
}
