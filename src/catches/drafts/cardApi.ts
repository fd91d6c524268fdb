import {
  anyRecord,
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
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import type { Known } from '../../common/loading/LoadState'
import { readCaughtFish } from '../../fish/fishEntries'
import { fetchData } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { forOwnServer } from '../../platform/deployment'
import { type CardAnswer, readCardAnswer } from './cardAnswer'
import type { CatchDraft } from './catchDraft'
import { cardFields } from './sentFields'

const readCards = listOrNone(readCardAnswer)

/** Whether the user has made a catch of this photo before. */
export const isPhotoUsed = (hash: string, signal?: AbortSignal): Promise<boolean> =>
  fetchData(apiGet('/v1/catch/verifyHash', { hash }, { signal }), orElse(yesNo, false), '检查图片失败')

/** Has the photo at this address named. Gives the same card however often it is sent. */
export const handOverPhoto = (address: string, hash: string, signal: AbortSignal): Promise<CardAnswer> =>
  fetchData(
    apiRequest('/v1/catch/saveChat', { picList: [address], hashList: [hash] }, { signal }),
    value => readCards(value)?.[0],
    '保存失败',
  )

export const fetchCards = (ids: readonly string[], signal: AbortSignal): Promise<CardAnswer[]> =>
  fetchData(apiGet('/v1/catch/getChat', { ids: ids.join() }, { signal }), readCards, '查询失败')

/** All that the user's phones have handed over, and no catch has come of yet. Only our own server tells. */
export const fetchWaitingCards = (signal: AbortSignal): Promise<unknown[]> =>
  fetchData(apiGet('/v1/catch/waitingChat', {}, { signal }), listOf(anyRecord), '查询失败')

const readOutcome = orElse(
  record({
    /** Missing when no catch has come of the card. */
    catchId: named('catchRecordId', optional(text)),
    /** For the user, such as what the catch has earned; 0 for nothing. */
    words: named('stoneDes', optional(map(text, words => (words === '0' ? undefined : words)))),
  }),
  {},
)

/** Makes a catch of the card. */
export async function saveCard(draft: CatchDraft, signal: AbortSignal) {
  const call = apiGet('/v1/catch/shareChat', cardFields(draft), { signal })
  const outcome = await fetchData(call, readOutcome, '入护失败')
  catchChanges.add()
  return outcome
}

/** Our own server also takes back the catch that has come of this draft, and says if another one stays. */
export async function cancelCard(id: string, draftId: string, signal: AbortSignal) {
  const call = apiGet('/v1/catch/cancelChat', { id, ...forOwnServer({ draftId }) }, { signal })
  const outcome = await fetchData(call, readOutcome, '取消失败')
  catchChanges.add()
  return outcome
}

const species = orElse(listOf(readCaughtFish), [])
const knownSpecies = { historyLog: species, historyCity: species }
export type KnownSpecies = RecordOf<typeof knownSpecies>
const lastSpecies = new KeptQuestion('knownSpecies', text, record(knownSpecies), 1)

/** What the user has caught so far, and what is caught in this city. */
export const fetchKnownSpecies = (cityCode: string, signal: AbortSignal): Promise<KnownSpecies> =>
  lastSpecies.ask(cityCode, apiGet('/v1/catch/historyFishLog', { cityCode }, { signal }), '加载失败')

/** Without a network he may be in another city. */
export async function findOwnSpecies(): Promise<Known<KnownSpecies> | undefined> {
  const last = await lastSpecies.known('', () => true)
  return last && { ...last, value: { ...last.value, historyCity: [] } }
}
