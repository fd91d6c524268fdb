import { dayOf, hourOf } from '../../src/base/chinaTime'
import { placeKind } from '../../src/common/placeKind'
import { windDirectionName, windGradeOf } from '../../src/common/sky/words'
import { kmh, valueIn } from '../../src/common/units'
import type { User } from '../account/users'
import { refuse, seconds } from '../answers'
import type { ServerParts } from '../api'
import { catchSummary } from '../catches/catchAnswers'
import { catchesPerDay } from '../waters/waterCounts'
import { visitorsOf } from '../waters/waterRoutes'
import { type BiteSituation, tideInWords, tomorrowInWords, windowText } from '../world/bite/biteAdvice'
import { isAhead } from '../world/bite/goldenWindows'
import { addressAt } from '../world/geography/addresses'
import { closingTags } from '../world/geography/banZones'
import { comfortAt } from '../world/sky/lifeIndices'
import { dangerToday, restOfDay, type SkyDay, type SkyHour, skyDay } from '../world/sky/sky'
import { detailOf, fiveAround } from './placeAnswers'
import type { Place } from './places'
import { biteAt } from './spotBite'
import { spotScore } from './spotScore'

/** What an angler wants to know of a spot today; bridges are spots, too. Nobody is sent where fishing is forbidden. */
export function spotRoutes(parts: ServerParts) {
  const { api, places, catches, reviews } = parts
  api.get('/v1/water/spotDetail', call => {
    const { params, user, now } = call
    const spot = places.find(params.whole('waterSpotId')) ?? refuse('地点不存在')
    const { province, city, district: adName } = addressAt(spot.position)
    const day = dayOf(now)
    const bite = biteAt(parts, spot.position, day)
    const sky = skyDay(spot.position, day)
    const skies = restOfDay(spot.position, new Date(now))
    const current = skies[0]!
    const danger = dangerToday(spot.position, new Date(now))
    const caught = catches.atPlace(spot.id)
    const others = places.ofKind(placeKind.spot).filter(other => other.id !== spot.id)
    return {
      ...detailOf(parts, spot, call),
      provinceName: province,
      cityName: city,
      adName,
      sourceType: 1,
      feedbackTags: [...closingTags(spot.position, day), ...reviews.tagsOf(spot.id).map(({ tag }) => tag)],
      aiAnalysis:
        bite && analysisOf(parts, spot, { ...bite, now: Math.floor(hourOf(now)) }, { current, danger, now }),
      dayWeather: {
        ...dayWeather(sky, current),
        suggestion: bite && (danger || suggestionFor(skies)),
      },
      dataAnalysis: bite && {
        goldenWindowList: bite.windows,
        catchRecordDaysFish: catchesPerDay(caught, now),
      },
      catchRecordList: caught.list().map(each => catchSummary(parts, each, user)),
      feedbackList: feedbackOn(parts, spot, user),
      nearWaterSpotList: fiveAround(parts, spot, others).map(near => {
        const neighbour = places.find(Number(near.id))!
        const bite = biteAt(parts, neighbour.position, day)
        return { ...near, score: bite && spotScore(parts, neighbour, bite.hours, new Date(now)).score }
      }),
      ...visitorsOf(parts, caught, user),
    }
  })
}

interface Present {
  current: SkyHour
  /** What the rest of the day threatens with, in words. */
  danger: string
  now: number
}

function analysisOf(parts: ServerParts, spot: Place, day: BiteSituation, { current, danger, now }: Present) {
  const { reasons, isDangerous, ...scores } = spotScore(parts, spot, day.hours, new Date(now))
  const bite = { ...day, ahead: day.windows.filter(window => isAhead(window, day.now)) }
  const later = tomorrowInWords(bite)
  // Nobody is sent to the shore when it is or will soon be dangerous there, however well the fish may bite.
  if (bite.windows.length === 0) return { ...scores, aiAdvice: `今日不宜出钓。${later}` }
  if (isDangerous && danger) return { ...scores, aiAdvice: `${danger}。${later}` }
  const hours = bite.ahead.map(windowText).join('、')
  const timing = `今日${bite.species.name}黄金时段${hours || '已过'}，${windInWords(current)}。`
  const tide = hours && tideInWords(bite)
  return { ...scores, aiAdvice: `${timing}${later}${tide}${reasons.join('；')}。` }
}

function feedbackOn({ reviews, users }: ServerParts, { id }: Place, viewer?: User) {
  const { average, total } = reviews.ratingOf(id)
  return {
    feedbackScore: average ?? null,
    feedbackCount: total,
    feedbackTopList: reviews.page(id, viewer, { size: 3 }).map(({ userId, content, tags, createdAt }) => {
      const { nickName, avatarUrl } = users.find(userId)!
      return { nickName, avatarUrl, content, tag: tags[0] ?? '', createTime: seconds(createdAt) }
    }),
  }
}

const windOf = ({ windSpeed, windDirection }: SkyHour) => ({
  speed: valueIn(kmh, windSpeed),
  direction: windDirection,
})

function dayWeather(sky: SkyDay, current: SkyHour) {
  const byWind = sky.hours.toSorted((a, b) => a.windSpeed - b.windSpeed)
  const { desc, rank } = comfortAt(current.apparentTemperature)
  return {
    temperature: { min: sky.lowest, max: sky.highest, avg: sky.mean },
    wind: windOf(current),
    windDaily: {
      min: windOf(byWind[0]!),
      max: windOf(byWind.at(-1)!),
      avg: { speed: valueIn(kmh, sky.windSpeed) },
    },
    comfort: { index: rank, desc },
  }
}

const windInWords = ({ windDirection, windSpeed }: SkyHour) =>
  `${windDirectionName(windDirection)}${windGradeOf(windSpeed)}级`

function suggestionFor(ahead: SkyHour[]): string {
  if (ahead.some(({ precipitation }) => precipitation >= 1)) return '有雨，带好雨具，小心路滑'
  const highest = Math.max(...ahead.map(({ temperature }) => temperature))
  if (highest > 33) return '天热，避开正午，多带水'
  return highest < 8 ? '天冷，注意保暖' : '天气适合出钓'
}
