/*
 * Asks the server about water quality and water levels, and turns the answers into typed values
 * with the readers. Three of the questions go through a KeptQuestion each, and the find function
 * beside a fetch function looks into the same one, so both must use the same form of question. The
 * list of a river's stations is fetched without one.
 */
import { number, record, text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { latestDangers } from '../../location/latestDangers'
import { fetchData } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { loadFailedText } from '../../net/userTexts'
import { readBasinStations, readLevelDetail } from './waterLevel'
import { readQualityHistory, readQualityStation } from './waterQuality'

/** A station, and for how many days back its curve is wanted. */
export interface StationPeriod {
  id: string
  days: number
}

const stationPeriod = record({ id: text, days: number })
const most = 20
const stations = new KeptQuestion('waterQuality', text, readQualityStation, most)
const histories = new KeptQuestion('waterQualityHistory', stationPeriod, readQualityHistory, most)
const levels = new KeptQuestion('waterLevel', stationPeriod, readLevelDetail, most)

const loadFailed = '加载失败'

export const fetchWaterQualityDetail = (id: string, signal: AbortSignal) =>
  stations.ask(id, apiGet('/v1/water/waterQualityDetail', { id }, { signal }), loadFailed)

/**
 * Handed on without its object, so known has to work when called as a plain function.
 */
export const findWaterQualityDetail = stations.known

export function fetchWaterQualityRecordList(period: StationPeriod, signal: AbortSignal) {
  // The server's name for the days differs, but the answer is filed under the period itself.
  const question = { id: period.id, dayType: period.days }
  return histories.ask(period, apiGet('/v1/water/waterQualityRecordList', question, { signal }), loadFailed)
}

export const findWaterQualityRecordList = histories.known

export function fetchGreatWaterDetail(period: StationPeriod, signal: AbortSignal) {
  const question = { code: period.id, dayType: period.days }
  const call = apiRequest('/v1/greatWater/detail', question, { signal })
  // The level answer also passes through latestDangers, which learns from it on the way to the
  // caller.
  return latestDangers.learnFrom(levels.ask(period, call, loadFailed))
}

export const findGreatWaterDetail = levels.known

/** The other stations of its river. */
export const fetchRiverBasinStations = (code: string, signal: AbortSignal) =>
  fetchData(apiGet('/v1/greatWater/riverBasin', { code }, { signal }), readBasinStations, loadFailedText)
