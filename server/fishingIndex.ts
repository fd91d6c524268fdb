/*
 * Registers the routes that score how well fish bite: a list of species for today at the home
 * place, and one species in detail for a given place and day. Both turn the request into a Chinese
 * calendar day and let the bite model work out 24 hours, from which the index is drawn. The
 * detailed answer also takes its golden windows and its advice from those hours. The helpers at
 * the end round the weather and convert between clock and calendar.
 */
import { gcj02, isValidPosition } from '../src/common/coordinates'
import { oneOf } from '../src/common/values'
import { refuse, type ServerParts } from './api'
import type { Params } from './params'
import { home } from './weather'
import { biteSituation, fishingAdvice, gearAdvice } from './world/biteAdvice'
import { type BiteHour, biteDay, dayIndex } from './world/biteIndex'
import { speciesOfId, speciesOfMethod } from './world/fish'
import { speciesPicture, speciesPicturePath } from './world/fishPictures/fishPicture'
import { goldenWindows } from './world/goldenWindows'

const readMethod = oneOf('t', 'l', 'h')
/**
 * A missing or unknown method counts as t, so neither route refuses over it.
 */
const methodOf = (params: Params) => readMethod(params.text('fishingType')) ?? 't'

export function fishingIndexRoutes({ api, pictures }: ServerParts) {
  pictures.draw('fish', speciesPicture)

  api.get('/v1/weather/indexFishData', ({ params, now }) =>
    speciesOfMethod(methodOf(params)).map(species => ({
      fishId: species.id,
      fishName: species.name,
      fishImage: speciesPicturePath(species),
      dayIndex: dayIndex(biteDay(home, dayOf(now), species)),
      lock: false,
      preferredWeather: species.weather,
      strategyNote: species.note,
    })),
  )

  api.post('/v1/map/indexData', ({ params, now }) => {
    const species = speciesOfId(params.text('fishId')) ?? refuse('暂无该鱼种的钓鱼指数')
    // A missing coordinate becomes NaN, which lets the single check on the next line refuse absent
    // and impossible positions alike.
    const place = gcj02(params.number('lat') ?? Number.NaN, params.number('lon') ?? Number.NaN)
    if (!isValidPosition(place)) refuse('缺少位置信息')
    const day = readDay(params.text('date')) ?? dayOf(now)
    // The hour is known for today alone. For another day it is undefined, so the advice treats
    // none of that day as past.
    const hour = day === dayOf(now) ? chinaTime(now).getUTCHours() : undefined
    const situation = biteSituation({ place, day, species, method: methodOf(params) }, hour)
    const { hours } = situation
    return {
      index: dayIndex(hours),
      dayIndex: dayIndex(hours),
      hourly: hours.map(hourAnswer),
      goldenWindowList: goldenWindows(hours),
      aiAdvice: { fishingAdvice: fishingAdvice(situation), gear_advice: gearAdvice(situation) },
    }
  })
}

/**
 * Going back from text to a number drops trailing zeros: 21.04 to one decimal is "21.0" and then
 * 21.
 */
const rounded = (value: number, decimals = 0) => Number(value.toFixed(decimals))

const hourAnswer = ({ hour, score, sky }: BiteHour) => ({
  hours: String(hour).padStart(2, '0'),
  score,
  temperature: rounded(sky.temperature, 1),
  pressure: rounded(sky.pressure, 1),
  humidity: rounded(sky.humidity, 2),
  windSpeed: rounded(sky.windSpeed),
  gust: rounded(sky.gust, 1),
  weather: sky.skycon,
})

/** Its UTC parts are those of the clock in China. */
const chinaTime = (now: number) => new Date(now + 8 * 3_600_000)
/**
 * The shift by eight hours moves the date as well: 17:00 UTC on 19 July is 01:00 on 20 July in
 * China, and the first ten characters give 2026-07-20.
 */
const dayOf = (now: number) => chinaTime(now).toISOString().slice(0, 10)

/** From yyyyMMdd. */
function readDay(text = ''): string | undefined {
  const day = text.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
  const time = Date.parse(`${day}T00:00:00Z`)
  // NaN is tested first because toISOString throws on an invalid date. The way back to text
  // catches days that don't exist: should 30 February be read as 2 March, the text differs and the
  // result is undefined.
  return Number.isNaN(time) || new Date(time).toISOString().slice(0, 10) !== day ? undefined : day
}
