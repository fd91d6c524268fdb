/*
 * Answers two questions: how well the species of a method bite today at the home place, and how
 * one species bites hour by hour at a given place and day. The second settles the species, the
 * place and the day, then the water that is meant, and only then asks for the sky there. From
 * these comes one situation, which feeds the scores, the windows and the advice alike. Whatever
 * can't be settled ends in a refusal.
 */
import { dayOf, isDay } from '../../src/base/chinaTime'
import { convertCoordinates } from '../../src/base/coordinates'
import { oneOf } from '../../src/base/readers'
import { hPa, kmh, valueIn } from '../../src/shared/unitFactors'
import { latLon, refuse } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { noWeather } from '../weather/nature'
import { fishingAdvice, gearAdvice } from '../world/bite/biteAdvice'
import { type BiteHour, biteDay, dayIndex } from '../world/bite/biteIndex'
import { biteSituation } from '../world/bite/biteSituation'
import { catchableSpecies, isSeaFish, speciesOfId, speciesOfMethod } from '../world/fish/fish'
import { speciesPicturePath } from '../world/fish/pictures/fishPicture'
import { addressAt } from '../world/geography/addresses'
import { closedTextAt, fishingRuleAt, isClosed } from '../world/geography/banZones'
import { seaFrom } from '../world/geography/seaFrom'
import { waterAt } from '../world/geography/waterAt'
import { home } from '../world/home'

const readMethod = oneOf('t', 'l', 'h')
const methodOf = (params: Params) => readMethod(params.text('fishingType')) ?? 't'

export function fishingIndexRoutes({ api, pictures, nature }: ServerParts) {
  pictures.draw('fish', id => (speciesOfId(id) ? ['species', id] : undefined))

  api.get('/v1/weather/indexFishData', async ({ params, now }) => {
    // Fetched once for the whole list. Without a sky the species are still listed, just without a
    // usable index.
    const sky = await nature.sky(home)
    return speciesOfMethod(methodOf(params)).map(species => {
      const hours = sky && biteDay(sky, dayOf(now), species)
      return {
        fishId: species.id,
        fishName: species.name,
        fishImage: speciesPicturePath(species),
        dayIndex: hours && dayIndex(hours),
        lock: false,
        preferredWeather: species.weather,
        strategyNote: species.note,
      }
    })
  })

  api.post('/v1/map/indexData', async ({ params, now }) => {
    const fishId = params.text('fishId')
    // Searches the catchable species alone, while the pictures above are drawn for any species
    // known by its id.
    const species = catchableSpecies.find(({ id }) => id === fishId) ?? refuse('暂无该鱼种的钓鱼指数')
    const place = params.position() ?? refuse('缺少位置信息')
    const day = readDay(params.text('date')) ?? dayOf(now)
    const asked = convertCoordinates(place, 'wgs84')
    // Whoever stands at a lake or river goes elsewhere for a sea fish.
    const isMeant = !isSeaFish(species) || !waterAt(asked)
    // The ban is checked where the asker stands, and skipped for a sea fish asked for at inland
    // water, since the fishing would take place elsewhere.
    if (isMeant && isClosed(place, day)) refuse(closedTextAt(place, day), 404)
    // For a freshwater fish this is the very object asked about. The comparison by identity below
    // relies on that, and on seaFrom handing back the same object when the asker is already at the
    // sea.
    const water = isSeaFish(species) ? seaFrom(asked, day) : asked
    if (!water) refuse('附近没有海，请换淡水鱼', 404)
    const there = (await nature.sky(water, day)) ?? refuse(noWeather)
    // Whoever is after a sea fish and stands at the sea means that shore; all others may choose a sheltered one.
    const isHere = water === asked
    const sky = isHere && isSeaFish(species) ? there : there.sheltered()
    // Set for today alone; for another day it stays undefined, so that no hour of that day counts
    // as over.
    const present = day === dayOf(now) ? new Date(now) : undefined
    const riverNearby = isSeaFish(species) ? undefined : nature.riverNear(place)
    const outing = { sky, day, species, method: methodOf(params), now: present, riverNearby }
    const situation = biteSituation(outing) ?? refuse(noWeather)
    const { hours, windows } = situation
    // An hour the sky has no record of is answered with its clock hour alone, which keeps its
    // place in the list. Coordinates and the coast's name are added just when the water lies
    // elsewhere than asked.
    return {
      index: dayIndex(hours),
      dayIndex: dayIndex(hours),
      hourly: hours.map(each => (sky.at(each.sky.time) ? hourAnswer(each) : { hours: clockHour(each) })),
      goldenWindowList: windows,
      source: nature.sourceName,
      fishingRule: fishingRuleAt(water, day),
      ...sky.tellDangers(day),
      ...(!isHere && { ...latLon(water), coast: briefName(addressAt(water).district) }),
      aiAdvice: {
        fishingAdvice: fishingAdvice(situation),
        gear_advice: gearAdvice(situation),
      },
    }
  })
}

const clockHour = ({ hour }: Pick<BiteHour, 'hour'>) => String(hour).padStart(2, '0')

const hourAnswer = ({ hour, score, sky }: BiteHour) => ({
  hours: clockHour({ hour }),
  score,
  temperature: sky.temperature,
  pressure: valueIn(hPa, sky.pressure),
  humidity: sky.humidity,
  windSpeed: valueIn(kmh, sky.windSpeed),
  gust: sky.gust === undefined ? undefined : valueIn(kmh, sky.gust),
  weather: sky.skycon,
})

/** "晋江" of 晋江市. */
const briefName = (district: string) => district.replace(/(?<=..)[市区县]$/, '')

/** From yyyyMMdd. */
function readDay(text = ''): string | undefined {
  // Turns 20260720 into 2026-07-20. Text of another shape passes unchanged and is left to isDay to
  // judge; if that fails, the caller falls back to today.
  const day = text.replace(/^(\d{4})(\d\d)(\d\d)$/, '$1-$2-$3')
  return isDay(day) ? day : undefined
}
