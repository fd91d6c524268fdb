import { dayOf, hourOf, isDay, nearestHour } from '../../src/base/chinaTime'
import { oneOf } from '../../src/base/readers'
import { hPa, kmh, valueIn } from '../../src/common/units'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { biteSituation, fishingAdvice, gearAdvice } from '../world/bite/biteAdvice'
import { type BiteHour, biteDay, dayIndex } from '../world/bite/biteIndex'
import { speciesOfId, speciesOfMethod } from '../world/fish/fish'
import { speciesPicturePath } from '../world/fish/pictures/fishPicture'
import { closedTextAt } from '../world/geography/banZones'
import { home } from '../world/home'

const readMethod = oneOf('t', 'l', 'h')
const methodOf = (params: Params) => readMethod(params.text('fishingType')) ?? 't'

export function fishingIndexRoutes({ api, pictures }: ServerParts) {
  pictures.draw('fish', id => (speciesOfId(id) ? ['species', id] : undefined))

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
    const species = speciesOfId(params.text('fishId'))
    if (!species || species.protection) refuse('暂无该鱼种的钓鱼指数')
    const place = params.position() ?? refuse('缺少位置信息')
    const day = readDay(params.text('date')) ?? dayOf(now)
    const outing = { place, day, species, method: methodOf(params) }
    const situation =
      biteSituation(outing, day === dayOf(now) ? Math.floor(hourOf(now)) : undefined) ??
      refuse(closedTextAt(place, day), 404)
    const { hours, windows } = situation
    return {
      index: dayIndex(hours),
      dayIndex: dayIndex(hours),
      hourly: hours.map(hourAnswer),
      goldenWindowList: windows,
      aiAdvice: {
        fishingAdvice: fishingAdvice(situation, nearestHour(now)),
        gear_advice: gearAdvice(situation),
      },
    }
  })
}

const hourAnswer = ({ hour, score, sky }: BiteHour) => ({
  hours: String(hour).padStart(2, '0'),
  score,
  temperature: sky.temperature,
  pressure: valueIn(hPa, sky.pressure),
  humidity: sky.humidity,
  windSpeed: valueIn(kmh, sky.windSpeed),
  gust: valueIn(kmh, sky.gust),
  weather: sky.skycon,
})

/** From yyyyMMdd. */
function readDay(text = ''): string | undefined {
  const day = text.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
  return isDay(day) ? day : undefined
}
