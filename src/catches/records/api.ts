import { dayOf } from '../../base/chinaTime'
import { text } from '../../base/readers'
import { readCatchSummary } from '../../caught/catchSummary'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { listPage } from '../../common/loading/listPage'
import { PlainQuestion } from '../../common/loading/PlainQuestion'
import { apiRequest } from '../../net/api'
import { trueNow } from '../../net/serverClock'
import { forOwnServer } from '../../platform/deployment'
import { readCatchFootprints } from './catchSpots'
import { readSpeciesRecord } from './speciesRecord'

/** Some of the user's own catches; without any of these, all. */
export interface RecordFilter {
  fishId?: string
  /** Of one of the user's spots. */
  recordSpotId?: string
  /** Catches of that spot which show: a spot bears the number of its first one, which may have been deleted. */
  shownIds?: string
  /** Only this month's. */
  monthOnly?: boolean
}

/** Last caught, or heaviest, first. */
export type RecordOrder = 'time' | 'weight'
const sorts: Record<RecordOrder, string> = { time: '2', weight: '1' }

const formOf = (
  { fishId, recordSpotId, shownIds, monthOnly }: RecordFilter,
  order: RecordOrder,
  currentPage: number,
) => ({
  fishId,
  recordSpotId,
  sort: sorts[order],
  currentPage,
  month: monthOnly ? 1 : 0,
  ...forOwnServer({ shownIds }),
})

/** This month's catches are another question in each month. */
const subjectOf = ({ shownIds: _, ...form }: ReturnType<typeof formOf> & { shownIds?: string }) =>
  JSON.stringify({ ...form, month: form.month && dayOf(trueNow()).slice(0, 7) })

const recordPages = new KeptQuestion('catchRecords', text, listPage(readCatchSummary), 50)

export function fetchCatchRecords(
  filter: RecordFilter,
  order: RecordOrder,
  page: number,
  signal: AbortSignal,
) {
  const form = formOf(filter, order, page)
  const call = apiRequest('/v1/catch/catchRecordByFishPage', form, { signal })
  return recordPages.ask(subjectOf(form), call, '加载失败')
}

export const findLastRecords = (filter: RecordFilter, order: RecordOrder, page: number) =>
  recordPages.known(subjectOf(formOf(filter, order, page)))

const speciesRecords = new KeptQuestion('speciesRecord', text, readSpeciesRecord, 50)

export const fetchSpeciesRecord = (signal: AbortSignal, fishId: string) =>
  speciesRecords.ask(fishId, apiRequest('/v1/catch/getCatchRecordByFish', { fishId }, { signal }), '加载失败')

export const findLastSpeciesRecord = speciesRecords.known

const footprints = new PlainQuestion('catchSpots', readCatchFootprints)

/** As the phone heard of them last. */
export const findLastFootprints = footprints.known

export const fetchCatchFootprints = (signal: AbortSignal) =>
  footprints.ask(apiRequest('/v1/catch/recordSpoList', {}, { signal }), '获取钓点数据失败')
