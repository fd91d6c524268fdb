/*
 * Serves the reports of a signed-in user, as a page of summaries and one by one in full. A stored
 * report holds just its subject: place, species, method and day. The score and the words are
 * worked out anew at each reading, by way of the situation that both routes derive from the same
 * helper. When there is none, the page says why and the full report leaves out score and advice.
 */
import { midnightOf } from '../../src/base/chinaTime'
import type { User } from '../account/users'
import { pageAnswer, refuse, seconds, serverAddress } from '../answers'
import type { ServerParts } from '../api'
import { catchSummary } from '../catches/catchAnswers'
import { verdict, windowText } from '../world/bite/biteAdvice'
import { dayIndex } from '../world/bite/biteIndex'
import { biteReport } from '../world/bite/biteReport'
import { biteSituation } from '../world/bite/biteSituation'
import { speciesOfId } from '../world/fish/fish'
import { addressAt } from '../world/geography/addresses'
import { isClosed } from '../world/geography/banZones'
import type { Report } from './reports'

const pageSize = 10

/** Interpretations of the fishing conditions of one day; each is readable for whoever asked for it. */
export function reportRoutes(parts: ServerParts) {
  const { api, reports, places, catches, nature } = parts

  api.get('/v1/ai/weatherIndexReportPage', { signedIn: true }, async ({ params, user }) => {
    const current = params.page()
    const asked = reports.page(user.id, current, pageSize)
    // Promise.all answers in the order of the reports, whichever is finished first, so the page
    // stays newest first.
    const records = await Promise.all(asked.map(report => summaryOf(report, user)))
    return pageAnswer(records, { current, size: pageSize, total: reports.count(user.id) })
  })

  api.get('/v1/ai/getWeatherIndexReport', { signedIn: true }, async ({ params, user, request }) => {
    // The lookup takes the user's id along, so a report of somebody else is as good as missing.
    const report = reports.find(user.id, params.whole('id')) ?? refuse('报告不存在')
    const { situation } = await situationOf(report)
    return {
      ...subjectOf(report),
      dayIndex: situation && dayIndex(situation.hours),
      fishingAdviceData: situation && biteReport(situation, report.id),
      catchRecordList: catches
        .ownOf(user)
        .onDay(report.day)
        .map(caught => catchSummary(parts, caught, user)),
      urlPrefix: `${serverAddress(request)}/report/`,
      usersId: user.id,
    }
  })

  function subjectOf({ id, placeId, speciesId, day }: Report) {
    // The assertion holds because Reports joins the places in its queries: a report whose place is
    // gone never gets here.
    const place = places.find(placeId)!
    return {
      id,
      address: place.name,
      cityName: addressAt(place.position).city,
      date: seconds(midnightOf(day)),
      fishTypes: speciesOfId(speciesId)!.name,
    }
  }

  // Three outcomes: closed to fishing, a situation, or no situation for want of weather. No
  // present time is passed on, unlike in the index route, so the windows are those of the whole
  // day and not just of what is left of it.
  async function situationOf({ placeId, speciesId, method, day }: Report) {
    const { position } = places.find(placeId)!
    // Comes before the weather, which a closed place doesn't need.
    if (isClosed(position, day)) return { isClosed: true }
    const sky = await nature.sky(position, day)
    return { situation: sky && biteSituation({ sky, day, species: speciesOfId(speciesId)!, method }) }
  }

  async function summaryOf(report: Report, user: User) {
    const { situation, isClosed } = await situationOf(report)
    const index = situation && dayIndex(situation.hours)
    // The first window stands for the best. Without a situation, or on a day without windows, it
    // is undefined and the sentence about it drops out of the description.
    const [best] = situation?.windows ?? []
    return {
      ...subjectOf(report),
      createTime: seconds(report.createdAt),
      dayIndex: index,
      fishNum: catches.ownOf(user).onDay(report.day).length,
      fishingDes: situation
        ? `综合评分${index}：${verdict(situation)}${best ? `最佳窗口${windowText(best)}。` : ''}`
        : isClosed
          ? '这一天此处禁钓。'
          : '没有这一天的天气记录。',
      fishingStatus: report.fishingStatus,
      fishingType: report.method,
    }
  }
}
