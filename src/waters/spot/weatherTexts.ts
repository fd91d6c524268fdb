import { dash } from '../../common/format'
import { windGradeOf } from '../../common/sky/words'
import type { Amount } from '../../common/units'
import type { SpotWeather } from './spotDetail'

/** A server that knows neither value sends 0 for both. */
export function dayTemperature({ temperature: { min, max } = {} }: SpotWeather): Amount {
  if (min === undefined || max === undefined || (min === 0 && max === 0)) return { value: dash }
  return { value: `${min.toFixed(1)}~${max.toFixed(1)}`, unit: '°C' }
}

export function windText({ windDaily: { min, max } = {} }: SpotWeather): string {
  if (min === undefined || max === undefined || (min === 0 && max === 0)) return dash
  const [from, to] = [windGradeOf(min), windGradeOf(max)]
  return from === to ? `${from}级` : `${from}-${to}级`
}
