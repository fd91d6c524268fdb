import { listPage } from '../../common/loading/listPage'
import { PlainQuestion } from '../../common/loading/PlainQuestion'
import { fetchData } from '../../net/answer'
import { apiRequest } from '../../net/api'
import { readCatchSummary } from '../catchSummary'
import { readCatchFootprints } from './catchSpots'
import { readSpeciesRecord } from './speciesRecord'

/** Some of the user's own catches; without any of these, all. */
export interface RecordFilter {
  fishId?: string
  /** Of one of the user's spots. */
  recordSpotId?: string
  /** Only this month's. */
  monthOnly?: boolean
}

/** Last caught, or heaviest, first. */
export type RecordOrder = 'time' | 'weight'
const sorts: Record<RecordOrder, string> = { time: '2', weight: '1' }

const readRecordPage = listPage(readCatchSummary)

export function fetchCatchRecords(
  { fishId, recordSpotId, monthOnly }: RecordFilter,
  order: RecordOrder,
  currentPage: number,
  signal: AbortSignal,
) {
  const form = { fishId, recordSpotId, sort: sorts[order], currentPage, month: monthOnly ? 1 : 0 }
  return fetchData(
    apiRequest('/v1/catch/catchRecordByFishPage', form, { signal }),
    readRecordPage,
    '加载失败',
  )
}

export const fetchSpeciesRecord = (signal: AbortSignal, fishId: string) =>
  fetchData(
    apiRequest('/v1/catch/getCatchRecordByFish', { fishId }, { signal }),
    readSpeciesRecord,
    '加载失败',
  )

const footprints = new PlainQuestion('catchSpots', readCatchFootprints)

/** As the phone heard of them last. */
export const findLastFootprints = footprints.known

export const fetchCatchFootprints = (signal: AbortSignal) =>
  footprints.ask(apiRequest('/v1/catch/recordSpoList', {}, { signal }), '获取钓点数据失败')
