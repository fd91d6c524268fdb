import {
  listOf,
  listOrNone,
  map,
  named,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  yesNo,
} from '../../base/readers'
import { catchChanges } from '../../caught/catchChanges'
import { readCaughtFish } from '../../fish/fishEntries'
import { fetchData, fetchDone } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { serverNow } from '../../net/serverClock'
import { cardFields, type QuickCatch, readQuickCatch, weightOf } from './quickCatch'

const readCards = listOrNone(readQuickCatch)

/** Whether the user has made a catch of this photo before. */
export const isPhotoUsed = (hash: string, signal: AbortSignal): Promise<boolean> =>
  fetchData(apiGet('/v1/catch/verifyHash', { hash }, { signal }), orElse(yesNo, false), '检查图片失败')

/** Has the photo at this address named. Gives the same card however often it is sent. */
export const handOverPhoto = (address: string, hash: string, signal: AbortSignal): Promise<QuickCatch> =>
  fetchData(
    apiRequest('/v1/catch/saveChat', { picList: [address], hashList: [hash] }, { signal }),
    value => readCards(value)?.[0],
    '保存失败',
  )

export const fetchQuickCatches = (ids: string[], signal: AbortSignal): Promise<QuickCatch[]> =>
  fetchData(apiGet('/v1/catch/getChat', { ids: ids.join(',') }, { signal }), readCards, '查询失败')

const readSaved = record({
  catchRecordId: optional(text),
  /** What the catch has earned, in words; 0 for nothing. */
  award: named('stoneDes', optional(map(text, words => (words === '0' ? undefined : words)))),
})

/** Makes a catch of the card. Others learn its place only if the user has said so. */
export async function saveQuickCatch(card: QuickCatch, signal: AbortSignal) {
  const { localImg, failure, protectedAnimal, ...fields } = cardFields(card)
  const fishTime = Math.round(card.fishTime ? card.fishTime * 1000 : serverNow())
  const sent = {
    ...fields,
    fishTime,
    fishWeight: weightOf(card),
    addressOpen: card.addressOpen === 1 ? 1 : 0,
    release: 0,
    shareFriends: 1,
  }
  const call = apiGet('/v1/catch/shareChat', sent, { signal })
  const answer = await fetchData(call, orElse(readSaved, {}), '入护失败')
  catchChanges.add()
  return answer
}

export const cancelQuickCatch = (id: string) => fetchDone(apiGet('/v1/catch/cancelChat', { id }), '取消失败')

const species = orElse(listOf(readCaughtFish), [])
const knownSpecies = { historyLog: species, historyCity: species }
export type KnownSpecies = RecordOf<typeof knownSpecies>

/** What the user has caught so far, and what is caught in this city. */
export const fetchKnownSpecies = (cityCode: string, signal: AbortSignal): Promise<KnownSpecies> =>
  fetchData(apiGet('/v1/catch/historyFishLog', { cityCode }, { signal }), record(knownSpecies), '加载失败')
