/*
 * Answers one request, for the detail of a spot, from the world's data of the day and from what
 * users recorded there. The route loads the day of the spot and of its neighbours side by side
 * through `todayOf`, which takes the bite away where a place is shut. That one result then feeds
 * the analysis, the weather and the neighbour list, so whatever depends on `isOpen` or `bite`
 * falls away by itself. The functions below only shape values and keep no state.
 */
import { meanOf } from '../../src/base/numbers'
import { placeKind } from '../../src/shared/placeKind'
import { windDirectionName, windGradeOf } from '../../src/shared/sky/words'
import { kmh, valueIn } from '../../src/shared/unitFactors'
import type { User } from '../account/users'
import { seconds } from '../answers'
import type { ServerParts } from '../api'
import { catchSummary } from '../catches/catchAnswers'
import { catchesPerDay } from '../waters/waterCounts'
import { visitorsOf } from '../waters/waterRoutes'
import {
  bankInWords,
  dayInWords,
  isDangerousDay,
  sentence,
  tideInWords,
  tomorrowInWords,
  verdict,
  windowText,
} from '../world/bite/biteAdvice'
import { type BiteSituation, presentHour } from '../world/bite/biteSituation'
import { inOrder } from '../world/bite/goldenWindows'
import { addressAt } from '../world/geography/addresses'
import { closingTags, fishingRuleAt } from '../world/geography/banZones'
import { comfortAt } from '../world/sky/lifeIndices'
import type { SkyHour } from '../world/sky/Sky'
import { detailOf, neighboursOf, placeIn, summaryOf } from './placeAnswers'
import { isShut, type Place } from './places'
import { type Today, todayAt } from './spotBite'
import { spotScore } from './spotScore'

/** What an angler wants to know of a spot today; bridges are spots, too. Nobody is sent where fishing is forbidden. */
export function spotRoutes(parts: ServerParts) {
  const { api, catches, reviews, nature } = parts
  api.get('/v1/water/spotDetail', async call => {
    const { params, user, now } = call
    const spot = placeIn(parts, params.whole('waterSpotId'))
    const neighbours = neighboursOf(parts, placeKind.spot, spot)
    // The results keep the order of the calls: the spot itself comes first, and `around[i]`
    // belongs to `neighbours[i]`. One load that fails makes the whole request fail.
    const [today, ...around] = await Promise.all([
      todayOf(parts, spot, now),
      ...neighbours.map(neighbour => todayOf(parts, neighbour, now)),
    ])
    const { day, isOpen, bite } = today
    const { province, city, district: adName } = addressAt(spot.position)
    const caught = catches.atPlace(spot.id)
    // Spreading false or undefined adds nothing, so a closed spot simply has no danger fields.
    // Where two parts give the same key, the later one wins, which makes the order of the spreads
    // matter.
    return {
      ...detailOf(parts, spot, call),
      ...(isOpen && today.sky?.tellDangers(day)),
      provinceName: province,
      cityName: city,
      adName,
      sourceType: 1,
      fishingRule: isOpen ? fishingRuleAt(spot.position, day) : undefined,
      feedbackTags: [...closingTags(spot.position, day), ...reviews.tagsOf(spot.id).map(({ tag }) => tag)],
      aiAnalysis: bite && analysisOf(parts, spot, bite),
      dayWeather: dayWeather(today, nature.sourceName),
      dataAnalysis: isOpen
        ? { goldenWindowList: inOrder(bite?.windows ?? []), catchRecordDaysFish: catchesPerDay(caught, now) }
        : undefined,
      catchRecordList: caught.list().map(each => catchSummary(parts, each, user)),
      feedbackList: feedbackOn(parts, spot, user),
      nearWaterSpotList: neighbours.flatMap((neighbour, i) => {
        // A closed neighbour gives an empty list, which `flatMap` drops. An open one without a
        // bite stays, but with no score.
        const { isOpen, bite } = around[i]!
        const score = bite && spotScore(parts, neighbour)(bite).score
        return isOpen ? { ...summaryOf(parts, neighbour, spot.position), score } : []
      }),
      ...visitorsOf(parts, caught, user),
    }
  })
}

/** Nothing speaks for a spot that is closed for a time either. */
async function todayOf(parts: ServerParts, spot: Place, time: number): Promise<Today> {
  // The shut test needs the day that `todayAt` found, so it can't come before the load.
  const today = await todayAt(parts, spot.position, time)
  return isShut(spot, today.day) ? { ...today, isOpen: false, bite: undefined } : today
}

function analysisOf(parts: ServerParts, spot: Place, bite: BiteSituation) {
  // `isSafe` and `reasons` are taken out, and what is left goes to the phone as it is. The part
  // scores are there only when it is safe: with 8 recent catches, `historyScore` is 33 × (1 −
  // e⁻¹), rounded to 21.
  const { reasons, isSafe, ...scores } = spotScore(parts, spot)(bite)
  const isWorthIt = isSafe && bite.windows.length > 0
  return { ...scores, aiAdvice: isWorthIt ? adviceFor(bite, reasons) : whyNot(bite) }
}

/** Nobody is sent to the shore when it is or will soon be dangerous there, however well the fish may bite. */
const whyNot = (bite: BiteSituation) =>
  sentence(bankInWords(bite)) + (bite.windows.length === 0 ? verdict(bite) : '') + tomorrowInWords(bite)

/**
 * Needs a known `now` and is called only when it is safe and the day has windows. These may all be
 * over already, as `ahead` can be empty while `windows` is not.
 */
function adviceFor(bite: BiteSituation, reasons: string[]): string {
  const hours = inOrder(bite.ahead).map(windowText).join('、')
  // `presentHour` serves as an index here, so `hours` has to begin with hour 0 and have no gaps.
  const current = bite.sky.at(bite.now!) ?? bite.hours[presentHour(bite)]!.sky
  const wind = `${windDirectionName(current.windDirection)}${windGradeOf(current.windSpeed)}级`
  const timing = `今日${bite.species.name}首选${hours || '时段已过'}，${wind}。`
  // Without hours ahead this is the empty string, so the sentence about the tide goes together
  // with the hours it would belong to.
  const tide = hours && tideInWords(bite)
  return `${timing}${tomorrowInWords(bite)}${tide}${reasons.join('；')}。`
}

/**
 * An average that doesn't exist becomes null, since JSON would leave out a key that is undefined.
 */
function feedbackOn({ reviews, users }: ServerParts, { id }: Place, viewer?: User) {
  const { average, total } = reviews.ratingOf(id)
  return {
    feedbackScore: average ?? null,
    feedbackCount: total,
    feedbackTopList: reviews.page(id, viewer, { size: 3 }).map(({ userId, content, tags, createdAt }) => {
      // Relies on each author still having an account; a missing one would throw here and fail the
      // whole answer.
      const { nickName, avatarUrl } = users.find(userId)!
      return { nickName, avatarUrl, content, tag: tags[0] ?? '', createTime: seconds(createdAt) }
    }),
  }
}

const windOf = ({ windSpeed, windDirection }: SkyHour) => ({
  speed: valueIn(kmh, windSpeed),
  direction: windDirection,
})

/** Nothing where the day's weather isn't known, as the phone would call the day fine. */
function dayWeather({ now, day, sky, bite }: Today, source: string) {
  const whole = sky?.day(day)
  const suggestion = bite && !isDangerousDay(bite) ? dayInWords(bite) : undefined
  // The advice can exist without the day's weather and then goes out alone with its source.
  if (!whole) return suggestion ? { suggestion, source } : undefined
  // `toSorted` makes a copy. Sorting in place would break the next line, which finds the present
  // hour by its index.
  const byWind = whole.hours.toSorted((a, b) => a.windSpeed - b.windSpeed)
  const current = sky?.at(now) ?? whole.hours[presentHour({ now })]!
  const { desc, rank } = comfortAt(current.apparentTemperature)
  return {
    temperature: { min: whole.lowest, max: whole.highest, avg: whole.mean },
    wind: windOf(current),
    windDaily: {
      min: windOf(byWind[0]!),
      max: windOf(byWind.at(-1)!),
      avg: { speed: valueIn(kmh, meanOf(whole.hours.map(({ windSpeed }) => windSpeed))) },
    },
    comfort: { index: rank, desc },
    source,
    suggestion,
  }
}
