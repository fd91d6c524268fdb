import type { Air } from '../../../src/shared/sky/air'
import { fogSight, gustOf, heavyRain } from '../../../src/shared/sky/danger'
import type { Skycon } from '../../../src/shared/sky/words'
import { km, kmh } from '../../../src/shared/unitFactors'

type Figure = 'temperature' | 'cloud' | 'precipitation' | 'visibility' | 'humidity' | 'gust'

interface Seen extends Required<Pick<Air, Figure>> {
  daylight: boolean
  thundery: boolean
}

/** mm/h; anything less isn't shown as rain. */
export const leastRain = 0.06

/** Least mm/h of each strength. A millimetre of water is a centimetre of snow. */
const strengths = {
  RAIN: { moderate: 0.9, heavy: heavyRain, storm: 12.9 },
  SNOW: { moderate: 0.12, heavy: 0.25, storm: 0.5 },
}

function falling({ temperature, precipitation, thundery }: Seen): Skycon {
  if (thundery) return 'THUNDER_SHOWER'
  if (temperature > 0.5 && temperature < 2.5) return 'SLEET'
  const kind = temperature <= 0.5 ? 'SNOW' : 'RAIN'
  const { moderate, heavy, storm } = strengths[kind]
  if (precipitation >= storm) return `STORM_${kind}`
  if (precipitation >= heavy) return `HEAVY_${kind}`
  return precipitation >= moderate ? `MODERATE_${kind}` : `LIGHT_${kind}`
}

const isGale = (air: Pick<Air, 'gust' | 'windSpeed'>) => (gustOf(air) ?? 0) > 75 * kmh

/** The one code that says most about this air. */
export function skyCodeOf(air: Seen): Skycon {
  if (air.precipitation >= leastRain || air.thundery) return falling(air)
  if (air.visibility < fogSight) return 'FOG'
  if (air.visibility < 3 * km && air.humidity < 0.85) return 'MODERATE_HAZE'
  if (air.visibility < 5 * km && air.humidity < 0.85) return 'LIGHT_HAZE'
  if (isGale(air)) return 'WIND'
  if (air.cloud >= 0.8) return 'CLOUDY'
  const sky = air.cloud >= 0.25 ? 'PARTLY_CLOUDY' : 'CLEAR'
  return air.daylight ? `${sky}_DAY` : `${sky}_NIGHT`
}

/**
 * The sky that marks a day: a thunderstorm, a gale or heavy rain at any hour, rain of two hours and more before the night, else what
 * is seen most by day.
 * @param hours 24 of them, from 00:00
 */
export function prevailingSky(
  hours: readonly (Pick<Air, 'gust' | 'windSpeed'> & { skycon: Skycon; precipitation: number })[],
): Skycon {
  const storm = hours.find(({ skycon }) => skycon === 'THUNDER_SHOWER')
  if (storm) return storm.skycon
  if (hours.some(isGale)) return 'WIND'
  const wettest = hours.reduce((most, next) => (next.precipitation > most.precipitation ? next : most))
  if (wettest.precipitation >= heavyRain) return wettest.skycon
  const wet = hours.slice(6, 22).filter(({ precipitation }) => precipitation > 0)
  const counts = new Map<Skycon, number>()
  for (const { skycon } of wet.length >= 2 ? wet : hours.slice(8, 20)) {
    const daily = skycon.replace('_NIGHT', '_DAY') as Skycon
    counts.set(daily, (counts.get(daily) ?? 0) + 1)
  }
  return [...counts].reduce((most, next) => (next[1] > most[1] ? next : most))[0]
}
