import { fetchDone } from '../net/answer'
import { apiGet } from '../net/api'
import { forOwnServer } from '../platform/deployment'
import { Toggle } from './Toggle'

/** Another angler, as an answer told of him. */
export interface OtherAngler {
  id: string
  followed?: boolean
}

/** The anglers whom the user follows. */
export const followedAnglers = new Toggle<OtherAngler>(({ followed }) => ({ marked: followed }))

/** Follows an angler, or stops that. */
export const toggleFollow = (angler: OtherAngler) =>
  followedAnglers.turn(angler, async wanted => {
    const asked = { id: angler.id, ...forOwnServer({ wanted: Number(wanted) }) }
    const told = await fetchDone(apiGet('/v1/plaza/attentionUsers', asked), '操作失败')
    return told ?? (wanted ? '关注成功' : '已取消关注')
  })

/** A muted angler cannot comment, a banned one cannot publish either. */
export type Restriction = '禁言' | '封禁'

const restrictionModes: Record<Restriction, number> = { 禁言: 1, 封禁: 2 }

/** For administrators. */
export async function restrictAngler(id: string, restriction: Restriction): Promise<undefined> {
  const asked = { id, ...forOwnServer({ mode: restrictionModes[restriction] }) }
  await fetchDone(apiGet('/v1/users/noTalking', asked), `${restriction}失败`)
}
