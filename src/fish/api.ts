import { text, yesNo } from '../base/readers'
import { type CatchSummary, readCatchSummary } from '../caught/catchSummary'
import { KeptQuestion } from '../common/loading/KeptQuestion'
import type { Known } from '../common/loading/LoadState'
import { listPage } from '../common/loading/listPage'
import type { ListPage } from '../common/loading/PagedList'
import { PlainQuestion } from '../common/loading/PlainQuestion'
import { fetchData } from '../net/answer'
import { apiGet, apiRequest, apiUpload } from '../net/api'
import { deployment } from '../platform/deployment'
import { fishCalled } from '../shared/fishNames'
import { readCollectionBook } from './collection/collectionBook'
import { type FishDetail, readFishDetail } from './fishDetail'
import {
  type FishDictEntry,
  type FishDictionary,
  readFishDictEntries,
  readFishDictionary,
} from './fishEntries'
import { type IdentifyCandidate, readIdentifyCandidates } from './identify/identifyCandidate'

const dictionary = new PlainQuestion('fishDictionary', readFishDictionary, { forEverybody: true })

export const fetchFishDictionary = (signal?: AbortSignal): Promise<FishDictionary> =>
  dictionary.ask(apiGet('/v1/catch/fishDictData', {}, { signal }), '获取数据失败')

/** The last answer that the phone has kept. */
export const findLastDictionary = dictionary.known

/** Knows scientific and local names, too. */
export const searchFishByKeyword = (keyword: string, signal: AbortSignal): Promise<FishDictEntry[]> =>
  fetchData(apiGet('/v1/catch/searchFish', { keyword }, { signal }), readFishDictEntries, '搜索失败')

/**
 * Searches the list that the phone has kept, as there is often no network on the water. When that has no such fish, the
 * answer is missing: the server may know more names.
 */
export async function searchLastDictionary(keyword: string): Promise<Known<FishDictEntry[]> | undefined> {
  const last = await findLastDictionary()
  const { all = [], hot = [] } = last?.value ?? {}
  const others = hot.filter(({ hasPage }) => !hasPage)
  const namesOf = ({ fishName, localCommonNames }: FishDictEntry) => [fishName, ...localCommonNames]
  const found = fishCalled(keyword, [...all, ...others], namesOf)
  return last && found.length > 0 ? { value: found, time: last.time } : undefined
}

const details = new KeptQuestion('fishDetail', text, readFishDetail, 50, { forEverybody: true })

export const fetchFishDetail = (fishId: string, signal: AbortSignal): Promise<FishDetail> =>
  details.ask(fishId, apiGet('/v1/catch/getFishDetail', { fishId }, { signal }), '获取数据失败')

export const findLastFishDetail = details.known

/** Whether anybody names the fish on photos. */
export const canIdentifyFish = async (signal: AbortSignal): Promise<boolean> =>
  !deployment.ownServer || fetchData(apiGet('/v1/fisherman/canIdentify', {}, { signal }), yesNo, '')

export function identifyFishPhoto(photo: Blob, signal: AbortSignal): Promise<IdentifyCandidate[]> {
  const form = new FormData()
  form.append('files', photo, 'fish.jpg')
  const asked = apiUpload('/v1/fisherman/identify', form, { signal })
  return fetchData(asked, readIdentifyCandidates, '识别失败，请换张照片再试')
}

/** Of all anglers who share theirs, newest first. */
export const fetchCatchesOfSpecies = (
  fishId: string,
  currentPage: number,
  signal: AbortSignal,
): Promise<ListPage<CatchSummary>> =>
  fetchData(
    apiRequest('/v1/catch/friendsCatchFishPage', { fishId, currentPage }, { signal }),
    listPage(readCatchSummary, Number.POSITIVE_INFINITY),
    '获取数据失败',
  )

const collectionBook = new PlainQuestion('collectionBook', readCollectionBook)

export const fetchCollectionBook = (signal: AbortSignal) =>
  collectionBook.ask(apiGet('/v1/catch/getFishCollectionBookData', {}, { signal }), '获取数据失败')

/** The last answer that the phone has kept. */
export const findLastCollectionBook = collectionBook.known
