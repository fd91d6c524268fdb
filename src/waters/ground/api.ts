import { KeptAnswers } from '../../common/loading/KeptAnswers'
import type { Known } from '../../common/loading/LoadState'
import { anyRecord, type LooseRecord, text } from '../../common/values'
import { fetchData } from '../../net/answer'
import { apiGet } from '../../net/api'
import { askFrom, type MapPlace } from '../place'
import { type FishingGround, readFishingGround } from './fishingGround'

/** As the server sent them. */
const lastGrounds = new KeptAnswers<string, LooseRecord>('fishingGround', {
  subject: text,
  answer: anyRecord,
  most: 50,
})

export async function fetchFishingGround(place: MapPlace, signal: AbortSignal): Promise<FishingGround> {
  const question = { spotBusinessId: place.id, ...askFrom(place) }
  const call = apiGet('/v1/water/spotBusinessDetailWater', question, { signal })
  return readFishingGround(await lastGrounds.keep(place.id, fetchData(call, anyRecord, '钓场详情加载失败')))!
}

/** As the phone heard of it last. */
export async function findLastGround(id: string): Promise<Known<FishingGround> | undefined> {
  const last = await lastGrounds.find(id)
  const ground = readFishingGround(last?.value)
  return last && ground && { value: ground, time: last.time }
}
