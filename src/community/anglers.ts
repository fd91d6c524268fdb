import { switchTo } from '../common/loading/switchTo'
import { fetchDone } from '../net/answer'
import { apiGet } from '../net/api'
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
    const switchFollow = () => fetchDone(apiGet('/v1/plaza/attentionUsers', { id: angler.id }), '操作失败')
    return (await switchTo(wanted, switchFollow)) ?? (wanted ? '关注成功' : '已取消关注')
  })

/** A muted angler cannot comment, a banned one cannot publish either. */
export type Restriction = '禁言' | '封禁'

const restrictionModes: Record<Restriction, number> = { 禁言: 1, 封禁: 2 }

/** For administrators. */
export async function restrictAngler(id: string, restriction: Restriction): Promise<undefined> {
  const mode = restrictionModes[restriction]
  await fetchDone(apiGet('/v1/users/noTalking', { id, mode }), `${restriction}失败`)
}
