import { dayOf } from '../../src/common/chinaTime'
import { placeKind } from '../../src/common/placeKind'
import { windDirectionName, windGradeOf } from '../../src/common/sky/words'
import { refuse, type ServerParts } from '../api'
import { windowText } from '../world/bite/biteAdvice'
import { biteDay, dayIndex } from '../world/bite/biteIndex'
import { goldenWindows } from '../world/bite/goldenWindows'
import { nearestDistrict } from '../world/geography/districts'
import { type SkyDay, skyDay } from '../world/sky/sky'
import { fiveAround, summaryOf } from './placeRoutes'

/** What an angler wants to know of a spot today; bridges are spots, too. */
export function spotRoutes(parts: ServerParts) {
  const { api, places, follows } = parts
  api.get('/v1/water/spotDetail', ({ params, user, now }) => {
    const spot = places.find(params.whole('waterSpotId')) ?? refuse('地点不存在')
    const { province, city, name: adName } = nearestDistrict(spot.position)
    const day = dayOf(now)
    const hours = biteDay(spot.position, day)
    const windows = goldenWindows(hours)
    const sky = skyDay(spot.position, day)
    const others = places.ofKind(placeKind.spot).filter(other => other.id !== spot.id)
    return {
      ...summaryOf(parts, spot, params.position()),
      provinceName: province,
      cityName: city,
      adName,
      layerDictType: spot.kind,
      followed: follows.has(user, spot.id),
      sourceType: '平台收录',
      picList: spot.about.pictures ?? [],
      feedbackTags: [],
      aiAnalysis: {
        score: dayIndex(hours),
        aiAdvice: `今日黄金时段${windows.map(windowText).join('、')}，${weatherInWords(sky)}。`,
      },
      dayWeather: { temperature: { min: sky.lowest, max: sky.highest }, suggestion: suggestionFor(sky) },
      dataAnalysis: { goldenWindowList: windows, catchRecordDaysFish: [] },
      nearWaterSpotList: fiveAround(parts, spot, others),
    }
  })
}

function weatherInWords({ hours, windSpeed }: SkyDay): string {
  return `${windDirectionName(hours[12]!.windDirection)}${windGradeOf(windSpeed)}级`
}

function suggestionFor({ gust, rain, highest }: SkyDay): string {
  if (gust > 50) return '风大浪急，不要靠近水边'
  if (rain > 10) return '有雨，带好雨具，小心路滑'
  if (highest > 33) return '天热，避开正午，多带水'
  return highest < 8 ? '天冷，注意保暖' : '天气适合出钓'
}
