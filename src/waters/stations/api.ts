import { KeptAnswers } from '../../common/loading/KeptAnswers'
import { type Known, loadFailedText } from '../../common/loading/LoadState'
import { anyRecord, type LooseRecord, listOf, number, type Reader, record, text } from '../../common/values'
import { fetchData } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { basinStation, readLevelDetail } from './waterLevel'
import { readHistoryRecord, readQualityStation } from './waterQuality'

/** A station, and for how many days back its curve is wanted. */
export interface StationPeriod {
  id: string
  days: number
}

const stationPeriod = record({ id: text, days: number })
const most = 20
const lastStations = new KeptAnswers<string, LooseRecord>('waterQuality', {
  subject: text,
  answer: anyRecord,
  most,
})
const lastHistories = new KeptAnswers<StationPeriod, LooseRecord[]>('waterQualityHistory', {
  subject: stationPeriod,
  answer: listOf(anyRecord),
  most,
})
const lastLevels = new KeptAnswers<StationPeriod, LooseRecord>('waterLevel', {
  subject: stationPeriod,
  answer: anyRecord,
  most,
})

const loadFailed = '加载失败'

export async function fetchWaterQualityDetail(id: string, signal: AbortSignal) {
  const call = apiGet('/v1/water/waterQualityDetail', { id }, { signal })
  return readQualityStation(await lastStations.keep(id, fetchData(call, anyRecord, loadFailed))) ?? {}
}

export const findWaterQualityDetail = (id: string) => findRead(lastStations, id, readQualityStation)

const readHistory = listOf(readHistoryRecord)

export async function fetchWaterQualityRecordList(period: StationPeriod, signal: AbortSignal) {
  const question = { id: period.id, dayType: period.days }
  const call = apiGet('/v1/water/waterQualityRecordList', question, { signal })
  const answer = fetchData(call, listOf(anyRecord), loadFailed)
  return readHistory(await lastHistories.keep(period, answer)) ?? []
}

export const findWaterQualityRecordList = (period: StationPeriod) =>
  findRead(lastHistories, period, readHistory)

export async function fetchGreatWaterDetail(period: StationPeriod, signal: AbortSignal) {
  const question = { code: period.id, dayType: period.days }
  const call = apiRequest('/v1/greatWater/detail', question, { signal })
  return readLevelDetail(await lastLevels.keep(period, fetchData(call, anyRecord, loadFailed)))!
}

export const findGreatWaterDetail = (period: StationPeriod) => findRead(lastLevels, period, readLevelDetail)

/** The other stations of its river. */
export const fetchRiverBasinStations = (code: string, signal: AbortSignal) =>
  fetchData(apiGet('/v1/greatWater/riverBasin', { code }, { signal }), listOf(basinStation), loadFailedText)

/** What the phone has kept, as the page gets it from the server. */
async function findRead<S, A, T>(
  kept: KeptAnswers<S, A>,
  subject: S,
  reader: Reader<T>,
): Promise<Known<T> | undefined> {
  const found = await kept.find(subject)
  const value = reader(found?.value)
  return found && value !== undefined ? { ...found, value } : undefined
}
