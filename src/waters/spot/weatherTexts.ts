/*
 * Writes a spot's temperature and wind for the day, with a dash where they are unknown.
 */
import { dash } from '../../common/format'
import { type Amount, temperatureRange, temperatures, type Units } from '../../common/units'
import { windGradeOf } from '../../shared/sky/words'
import type { SpotWeather } from './spotDetail'

/** A server that knows neither value sends 0 for both. */
export function dayTemperature(
  { temperature: { min, max } = {} }: SpotWeather,
  unit: Units['temperatureUnit'],
): Amount {
  // One zero is a real reading: 0 to 5 °C is written, 0 to 0 is not.
  if ((min === undefined && max === undefined) || (min === 0 && max === 0)) return { value: dash }
  return { value: temperatureRange(min, max, unit), unit: temperatures.label(unit) }
}

export function windText({ windDaily: { min, max } = {} }: SpotWeather): string {
  if (min === undefined || max === undefined || (min === 0 && max === 0)) return dash
  // Compared as grades, not speeds: 2 and 3 m/s are both grade 2, written 2级.
  const [from, to] = [windGradeOf(min), windGradeOf(max)]
  return from === to ? `${from}级` : `${from}-${to}级`
}
