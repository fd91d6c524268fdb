import { closedWaters } from '../../banZones/closedWaters'
import { dayOf } from '../../base/chinaTime'
import { type Gcj02, latLon, readGcj02 } from '../../base/coordinates'
import { record, text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { latestDangers } from '../../location/latestDangers'
import { isNear, isUnderSameSky } from '../../location/nearness'
import { apiGet, apiRequest } from '../../net/api'
import { ApiException, mayPass } from '../../net/errors'
import { trueNow } from '../../net/serverClock'
import { closedText } from '../../shared/season'
import { serverCode } from '../../shared/serverCode'
import { type FishingMethod, readFishIndexData, readIndexFishList, readMethod } from './fishIndexData'

const offered = new KeptQuestion('indexFish', readMethod, readIndexFishList, 3, { forEverybody: true })

/** The species that are fished this way. */
export const fetchIndexFishData = (signal: AbortSignal, fishingType: FishingMethod) =>
  offered.ask(
    fishingType,
    apiGet('/v1/weather/indexFishData', { fishingType }, { signal }),
    '获取鱼情数据失败',
  )

export const findLastIndexFish = offered.known

export interface IndexSubject {
  /** "2026-05-01" */
  day: string
  position: Gcj02
  fishId: string
  fishingType: FishingMethod
}

const indexes = new KeptQuestion(
  'fishingIndex',
  record({ day: text, position: readGcj02, fishId: text, fishingType: readMethod }),
  readFishIndexData,
  20,
  {
    same: (a, b) => isSameIndex(a, b) && isNear(a.position, b.position),
    forEverybody: true,
  },
)

const isSameIndex = (a: IndexSubject, b: IndexSubject) =>
  a.day === b.day && a.fishId === b.fishId && a.fishingType === b.fishingType

export async function fetchMapIndexData(signal: AbortSignal, subject: IndexSubject) {
  const { day, position, ...chosen } = subject
  const form = { date: day.replaceAll('-', ''), ...latLon(position), ...chosen }
  const asked = apiRequest('/v1/map/indexData', form, { signal })
  try {
    const index = await indexes.ask(subject, asked, '获取钓鱼指数失败')
    if (day === dayOf(trueNow())) latestDangers.learn(index.position ?? position, index)
    return index
  } catch (error) {
    // Without a network the phone says what the server would. A sea fish may be caught elsewhere.
    if (mayPass(error) && !(await findLastIndex(subject)) && (await isClosed(position)))
      throw new ApiException(closedText(closedWaters.notesOn(position)), serverCode.gone)
    throw error
  }
}

/** For a start without a network the next morning. A failure changes nothing. */
export const keepIndex = (signal: AbortSignal, subject: IndexSubject) =>
  fetchMapIndexData(signal, subject).then(
    () => undefined,
    () => undefined,
  )

/**
 * Only of the same day. For the user's own place (`ofUser`) an index from up to 50 km away serves, too. None serves
 * that is about a place where fishing is forbidden.
 */
export async function findLastIndex(subject: IndexSubject, { ofUser = false } = {}) {
  const isAlike = (other: IndexSubject) =>
    ofUser && isSameIndex(subject, other) && isUnderSameSky(subject.position, other.position)
  const last = await indexes.known(subject, isAlike)
  return (await isClosed(last?.value.position ?? subject.position)) ? undefined : last
}

async function isClosed(place: Gcj02): Promise<boolean> {
  await closedWaters.recall()
  return closedWaters.isClosed(place)
}
