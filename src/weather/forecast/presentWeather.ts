/*
 * Brings the weather of one moment into a single shape, whether measured now or foretold for an
 * hour. Both functions accept a missing source and then return an object whose fields are
 * undefined, so callers can fall back field by field.
 */
import { anyRecord, type LooseRecord, number, text } from '../../base/readers'
import { fromKilometres } from '../../common/units'
import type { HourlyWeather } from './hourlyWeather'
import { metresPerSecond } from './weatherSeries'

/** The weather of one moment. Units as in the series; whatever isn't told is missing. */
export interface PresentWeather {
  skycon?: string
  temperature?: number
  apparentTemperature?: number
  humidity?: number
  pressure?: number
  windSpeed?: number
  gust?: number
  /** mm/h */
  precipitationIntensity?: number
  visibility?: number
  cloudRate?: number
}

/**
 * The answer is untyped, so nested records and values pass through readers before use. Wind and
 * visibility are converted to the units of the series; the other figures are taken as they come.
 * Rain is read from the local part of the precipitation.
 */
export function measuredWeather(realtime: LooseRecord | undefined): PresentWeather {
  const wind = anyRecord(realtime?.wind)
  const local = anyRecord(anyRecord(realtime?.precipitation)?.local)
  return {
    skycon: text(realtime?.skycon),
    temperature: number(realtime?.temperature),
    apparentTemperature: number(realtime?.apparent_temperature),
    humidity: number(realtime?.humidity),
    pressure: number(realtime?.pressure),
    windSpeed: metresPerSecond(wind?.speed),
    gust: metresPerSecond(wind?.gust),
    precipitationIntensity: number(local?.intensity),
    visibility: fromKilometres(realtime?.visibility),
    cloudRate: number(realtime?.cloudrate),
  }
}

/**
 * The hour is already in the right units, so fields are only copied; its precipitation becomes the
 * intensity.
 */
export const foretoldWeather = (hour: HourlyWeather | undefined): PresentWeather => ({
  skycon: hour?.skycon,
  temperature: hour?.temperature,
  apparentTemperature: hour?.apparentTemperature,
  humidity: hour?.humidity,
  pressure: hour?.pressure,
  windSpeed: hour?.windSpeed,
  gust: hour?.gust,
  precipitationIntensity: hour?.precipitation,
  visibility: hour?.visibility,
  cloudRate: hour?.cloudRate,
})
