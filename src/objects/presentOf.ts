import { showToast } from '../common/popups/toast'

interface List<T> {
  findLive(id: string): T | undefined
}

/** A record as it is now: a backup may have changed it. If it has gone, the user reads so. */
export function presentOf<T>(list: List<T>, { id }: { id: string }, name: string): T | undefined {
  const present = list.findLive(id)
  if (!present) showToast(`${name}不存在或已删除`)
  return present
}
