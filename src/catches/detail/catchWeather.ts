import { map, number, optional, type RecordOf, record, text, wholeNumber } from '../../base/readers'
import { hPa, kmh, numberIn } from '../../shared/unitFactors'

const catchWeather = {
  source: optional(text),
  /** A sky code. */
  weather: optional(text),
  /** Words of the server, for a code without a name. */
  weatherDesc: optional(text),
  hours: optional(text),
  comfort: optional(text),
  temperature: optional(number),
  /** Pascals, as is the change within a day. */
  pressure: optional(numberIn(hPa)),
  pressureChange: optional(numberIn(hPa)),
  /** Degrees. */
  windDirection: optional(number),
  /** m/s */
  windSpeed: optional(numberIn(kmh)),
  waterTemperature: optional(number),
  waterTemperatureChange: optional(number),
  waterOxygen: optional(number),
  waterOxygenChange: optional(number),
  score: optional(wholeNumber),
  comfortRank: optional(wholeNumber),
  pressureRank: optional(wholeNumber),
  windDirectionRank: optional(wholeNumber),
  windSpeedRank: optional(wholeNumber),
}
/** The conditions in which a fish was caught. */
export type CatchWeather = RecordOf<typeof catchWeather>

/** The server sends zeros where it knows no weather; such a record counts as none. */
export const readCatchWeather = map(record(catchWeather), weather =>
  weather.weather || weather.hours || (weather.score ?? 0) > 0 || weather.pressure || weather.temperature
    ? weather
    : undefined,
)
