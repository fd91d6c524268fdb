import { errorText } from '../common/loading/LoadState'
import { Marks } from '../common/loading/Marks'
import { switchTo } from '../common/loading/switchTo'
import { showToast } from '../common/popups/toast'
import { requireSignIn } from '../navigation/requireSignIn'
import { fetchDone } from '../net/answer'
import { apiGet } from '../net/api'

/** Another angler, as an answer told of him. */
export interface OtherAngler {
  id: string
  followed?: boolean
}

const marks = new Marks()

/** Call it before a question that tells of anglers, and what it gives with the answer. */
export function askingForAnglers() {
  const asked = marks.asking()
  return (anglers: readonly OtherAngler[]) => {
    for (const { id, followed } of anglers) if (followed !== undefined) marks.learn(asked, id, followed)
  }
}

/** Whether the user follows him, the same on all pages. It turns with the tap. */
export function followsAngler({ id, followed = false }: OtherAngler): boolean {
  const known = marks.has(id) ?? followed
  return marks.isChanging(id) ? !known : known
}

/** Follows an angler, or stops that. */
export async function toggleFollow(angler: OtherAngler) {
  const wanted = !followsAngler(angler)
  if (marks.isChanging(angler.id) || !(await requireSignIn())) return
  try {
    await marks.change(angler.id, () => sendFollow(angler.id, wanted))
  } catch (error) {
    showToast(errorText(error, '操作失败'))
  }
}

async function sendFollow(id: string, wanted: boolean): Promise<boolean> {
  const told = await switchTo(wanted, () => fetchDone(apiGet('/v1/plaza/attentionUsers', { id }), '操作失败'))
  showToast(told ?? (wanted ? '关注成功' : '已取消关注'))
  return wanted
}

/** A muted angler cannot comment, a banned one cannot publish either. */
export type Restriction = '禁言' | '封禁'

const restrictionModes: Record<Restriction, number> = { 禁言: 1, 封禁: 2 }

/** For administrators. */
export async function restrictAngler(id: string, restriction: Restriction): Promise<undefined> {
  const mode = restrictionModes[restriction]
  await fetchDone(apiGet('/v1/users/noTalking', { id, mode }), `${restriction}失败`)
}
