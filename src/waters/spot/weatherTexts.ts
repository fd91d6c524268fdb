import { dash } from '../../common/format'
import { windGradeOf } from '../../common/sky/words'
import type { SpotWeather } from './spotDetail'

/** A server that knows neither value sends 0 for both. */
export function temperatureText({ temperature: { min, max } = {} }: SpotWeather): string {
  if (min === undefined || max === undefined || (min === 0 && max === 0)) return dash
  return `${min.toFixed(1)}~${max.toFixed(1)}°C`
}

export function windText({ windDaily: { min, max } = {} }: SpotWeather): string {
  if (min === undefined || max === undefined || (min === 0 && max === 0)) return dash
  const [from, to] = [windGradeOf(min), windGradeOf(max)]
  return from === to ? `${from}级` : `${from}-${to}级`
}
