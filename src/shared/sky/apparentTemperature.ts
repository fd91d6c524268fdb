import type { Air } from './air'

/** Pressure of saturated vapour in hPa. */
export const vapour = (celsius: number) => 6.112 * Math.exp((17.62 * celsius) / (243.12 + celsius))

/** What the air feels like, in °C: warmer when it is humid, colder in the wind. Humidity from 0 to 1, wind in m/s. */
export const apparentTemperature = (celsius: number, humidity: number, windSpeed: number) =>
  celsius + 0.33 * humidity * vapour(celsius) - 0.42 * windSpeed - 4

type Felt = Pick<Air, 'apparentTemperature' | 'temperature' | 'humidity' | 'windSpeed'>

/** The same where only its causes are told. */
export function feltTemperature({ apparentTemperature: felt, temperature, humidity, windSpeed }: Felt) {
  if (felt !== undefined || temperature === undefined || humidity === undefined || windSpeed === undefined)
    return felt
  return apparentTemperature(temperature, humidity, windSpeed)
}
