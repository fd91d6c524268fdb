import { dayMs } from '../../base/chinaTime'
import { type Gcj02, readGcj02 } from '../../base/coordinates'
import { oneOf, record, text } from '../../base/values'
import { formatDay } from '../../common/days'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import type { Known } from '../../common/loading/LoadState'
import { isNear, isUnderSameSky } from '../../location/resolvePlace'
import { apiGet, apiRequest } from '../../net/api'
import { type FishIndexData, type FishingMethod, readFishIndexData, readIndexFishList } from './fishIndexData'

const readMethod = oneOf<FishingMethod>('t', 'l', 'h')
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
  day: Date
  position: Gcj02
  fishId: string
  fishingType: FishingMethod
}

const indexes = new KeptQuestion(
  'fishingIndex',
  record({ position: readGcj02, fishId: text, fishingType: readMethod }),
  readFishIndexData,
  20,
  {
    same: (a, b) => isSameFish(a, b) && isNear(a.position, b.position),
    forEverybody: true,
  },
)

type Fishing = Pick<IndexSubject, 'fishId' | 'fishingType'>
const isSameFish = (a: Fishing, b: Fishing) => a.fishId === b.fishId && a.fishingType === b.fishingType

export function fetchMapIndexData(signal: AbortSignal, { day, ...subject }: IndexSubject) {
  const { position, ...chosen } = subject
  const form = { date: formatDay(day, 'yyyyMMdd'), lat: position.lat, lon: position.lng, ...chosen }
  return indexes.ask(subject, apiRequest('/v1/map/indexData', form, { signal }), '获取钓鱼指数失败')
}

/**
 * Yesterday's still says something about today, an older one does not. On his way from home to the water the user
 * stays under the same sky.
 */
export async function findLastIndex(
  { day, ...subject }: IndexSubject,
  { ofUser = false } = {},
): Promise<Known<FishIndexData> | undefined> {
  const last = await indexes.find(
    subject,
    other => ofUser && isSameFish(subject, other) && isUnderSameSky(subject.position, other.position),
  )
  return last && last.time.getTime() >= day.getTime() - dayMs ? last : undefined
}
