import { dayOf } from '../../base/chinaTime'
import { listOf, type Reader } from '../../base/readers'
import { PlainQuestion } from '../../common/loading/PlainQuestion'
import { apiGet } from '../../net/api'
import { trueNow } from '../../net/serverClock'
import { fetchCatchRecords } from '../records/api'
import { startOfCalendar } from './catchCalendar'
import { readCatchHome } from './catchHome'

const home = new PlainQuestion('catchHome', readCatchHome)

export const fetchCatchHome = (signal: AbortSignal) =>
  home.ask(apiGet('/v1/catch/homeData', {}, { signal }), '获取渔获首页数据失败，请稍后重试')

/** As the phone heard of it last. */
export const findLastHome = home.known

const readTime: Reader<Date> = value => (value instanceof Date ? value : undefined)
const outings = new PlainQuestion('outings', listOf(readTime, 100_000))

/** When the user has caught something in the days of the calendar. */
export const fetchOutings = (signal: AbortSignal) => outings.keep(readOutings(signal))

export const findLastOutings = outings.known

/** Page by page, the last caught first, until the days are covered. */
async function readOutings(signal: AbortSignal): Promise<Date[]> {
  const start = startOfCalendar(dayOf(trueNow()))
  const times: Date[] = []
  for (let page = 1, pages = 1; page <= pages; page++) {
    const answer = await fetchCatchRecords({}, 'time', page, signal)
    const caught = answer.items.flatMap(({ fishTime, createTime }) => fishTime ?? createTime ?? [])
    times.push(...caught.filter(time => time.getTime() >= start))
    pages = caught.every(time => time.getTime() >= start) && answer.items.length > 0 ? answer.pages : page
  }
  return times
}
