import { clockOf, dayMs, dayOf, hourOf } from '../../src/base/chinaTime'
import type { Position } from '../../src/base/coordinates'
import { clamp, rounded } from '../../src/base/numbers'
import { hPa, kmh, valueIn } from '../../src/shared/unitFactors'
import { biteDay, pressureFavour, windFavour } from '../world/bite/biteIndex'
import { isSeaFish, speciesOfId } from '../world/fish/fish'
import { otherFish } from '../world/fish/otherFish'
import { cities } from '../world/geography/cities'
import { comfortAt } from '../world/sky/lifeIndices'
import type { Sky, SkyHour } from '../world/sky/Sky'
import type { Catch } from './catch'

/** Grams of salt in a litre off this coast. */
const seaSalt = 31

/** Whose weather is told of a catch: that of its place, or of the middle of the city if the place is hidden. */
export const weatherPlaceOf = ({ city, place }: Catch): Position | undefined =>
  place?.position ?? cities.find(({ name }) => name === city)?.position

/** What the weather was when the fish bit; nothing where that isn't known. */
export function conditionsOf({ speciesId, fishTime }: Catch, weather: Sky) {
  const species = speciesOfId(speciesId)
  const [sky, before] = [weather.at(fishTime), weather.at(fishTime - dayMs)]
  if (!species || !sky || !before) return null
  const pressureChange = sky.pressure - before.pressure
  const salt = isSeaFish(species) ? seaSalt : 0
  const oxygen = oxygenIn(sky, salt)
  const comfort = comfortAt(sky.apparentTemperature)
  return {
    hours: clockOf(sky.time),
    weather: sky.skycon,
    temperature: sky.temperature,
    comfort: comfort.desc,
    comfortRank: comfort.rank,
    pressure: valueIn(hPa, sky.pressure),
    pressureChange: valueIn(hPa, pressureChange, 2),
    pressureRank: rankOf(pressureFavour(sky.pressure, pressureChange)),
    windDirection: sky.windDirection,
    windDirectionRank: rankOf(mildness(sky.windDirection)),
    windSpeed: valueIn(kmh, sky.windSpeed),
    windSpeedRank: rankOf(windFavour(sky.windSpeed, species)),
    waterTemperature: sky.waterTemperature,
    waterTemperatureChange: rounded(sky.waterTemperature - before.waterTemperature),
    waterOxygen: rounded(oxygen),
    waterOxygenChange: rounded(oxygen - oxygenIn(before, salt)),
    // Nobody knows how a fish without a name feeds.
    score:
      species === otherFish
        ? undefined
        : biteDay(weather, dayOf(sky.time), species)?.[hourOf(sky.time)]?.score,
  }
}

/** From 1, bad, to 5, good. */
const rankOf = (favour: number) => 1 + Math.round(4 * clamp(favour, 0, 1))

/** Warm winds from the sea are better than those from the north-west. */
const mildness = (degrees: number) => 0.5 + 0.5 * Math.cos(((degrees - 135) * Math.PI) / 180)

/** Milligrams in a litre of water that has as much as it can hold. */
function oxygenIn({ waterTemperature: t, pressure }: SkyHour, salt: number): number {
  const fresh = 14.652 - 0.41022 * t + 0.007991 * t ** 2 - 0.000077774 * t ** 3
  const kelvin = t + 273.15
  const lostToSalt = Math.exp(-salt * (0.017674 - 10.754 / kelvin + 2140.7 / kelvin ** 2))
  return (fresh * lostToSalt * pressure) / (1013.25 * hPa)
}
