/*
 * Works out the invented weather of one place at one full hour. The place is first snapped to a
 * grid cell and the moment to the nearest hour, so nearby questions get the same answer. Then each
 * result feeds the next: wetness drives rain, rain and wind drive temperature and humidity, and
 * these drive visibility. Figures stay unrounded until the result is put together.
 */
import { hourMs, nearestHour } from '../../../src/base/chinaTime'
import { convertCoordinates } from '../../../src/base/coordinates'
import { rounded } from '../../../src/base/numbers'
import type { Air } from '../../../src/shared/sky/air'
import { apparentTemperature } from '../../../src/shared/sky/apparentTemperature'
import { hPa, km, kmh, valueIn } from '../../../src/shared/unitFactors'
import { step } from '../smooth'
import { clarityAt, rainAt, warmthAt, waterTemperatureAt, windAt } from './air'
import { isDaylight, type SkyPlace, sunHeight } from './climate'
import type { SkyHour } from './Sky'
import { skyCodeOf } from './skyCode'
import { pressureAt, wetness } from './weatherSystems'

/** Neighbours within some five kilometres share one air. */
export function cellOf({ lat, lng, system = 'wgs84' }: SkyPlace): SkyPlace {
  const at = convertCoordinates({ lat, lng, system }, 'wgs84')
  // Steps of 0.05 degrees: latitude 24.4798 times 20 is 489.596, rounds to 490 and gives 24.5.
  return { lat: Math.round(at.lat * 20) / 20, lng: Math.round(at.lng * 20) / 20 }
}

/** To a tenth of the unit in which people measure it: every page writes the same digits, however it rounds further. */
const tenths = (unit: number, value: number) => rounded(valueIn(unit, value, 1) * unit, 6)

/** Invented air, the same each time it is asked. */
export function skyAt(at: SkyPlace, moment: Date): SkyHour & Required<Air> {
  const place = cellOf(at)
  const time = nearestHour(moment)
  const sun = sunHeight(place, time)
  const wind = windAt(place, time)
  const wet = wetness(place, time)
  const { cloud, precipitation, chanceOfRain, thundery } = rainAt(place, time, wet)
  const { temperature, dewPoint, humidity } = warmthAt(place, time, {
    wet,
    precipitation,
    northerly: wind.northerly,
  })
  const { visibility, aqi } = clarityAt(place, time, { wet, precipitation, humidity, windSpeed: wind.speed })
  const before = windAt(place, new Date(time.getTime() - 12 * hourMs))
  // A dry night has gusts of 1.35 times the wind; rain of 1 mm/h or more makes that 1.55. The sun
  // counts as 0 while it is below the horizon, or night would weaken the gusts.
  const gust = wind.speed * (1.35 + 0.25 * Math.max(0, sun) + 0.2 * step(0, 1, precipitation))
  const daylight = isDaylight(place, time)
  const skycon = skyCodeOf({
    temperature,
    cloud,
    precipitation,
    visibility,
    humidity,
    gust,
    daylight,
    thundery,
  })
  // A direction of 359.6 rounds to 360, which the remainder turns into 0. Full cloud leaves 30% of
  // the ultraviolet. Winds of 8 now and 4 twelve hours ago average 6 and raise waves of 0.2 +
  // 0.016 * 36, told as 0.8.
  return {
    time,
    temperature: rounded(temperature, 1),
    apparentTemperature: rounded(apparentTemperature(temperature, humidity, wind.speed), 1),
    dewPoint: rounded(dewPoint, 1),
    humidity: rounded(humidity, 2),
    pressure: tenths(hPa, pressureAt(place, time)),
    windSpeed: tenths(kmh, wind.speed),
    gust: tenths(kmh, gust),
    windDirection: rounded(wind.direction, 0) % 360,
    cloud: rounded(cloud, 2),
    precipitation: rounded(precipitation, 2),
    chanceOfRain: rounded(chanceOfRain, 2),
    visibility: tenths(km, visibility),
    skycon,
    uv: rounded(12.5 * Math.max(0, sun) ** 2 * (1 - 0.7 * cloud), 1),
    aqi,
    waterTemperature: rounded(waterTemperatureAt(place, time), 1),
    // The last half day's wind has raised them.
    waves: rounded(0.2 + 0.016 * ((wind.speed + before.speed) / 2) ** 2, 1),
  }
}
