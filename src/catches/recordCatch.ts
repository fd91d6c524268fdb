import { OneAtATime } from '../common/loading/OneAtATime'
import type { NamedPlace } from '../location/resolvePlace'
import { requireSignIn } from '../navigation/requireSignIn'
import { showSheet } from '../navigation/showSheet'
import { catchPhotoSourceSheet } from './pages'

const opening = new OneAtATime()

/**
 * From any "发渔获" button to a published catch: asks where its photos come from, and leads on. `place` is that of the
 * page with the button. True when something was published.
 */
export async function recordCatch(place?: NamedPlace): Promise<boolean> {
  if (!(await requireSignIn())) return false
  const begin = await opening.run(() => showSheet(catchPhotoSourceSheet))
  return (await begin?.(place)) ?? false
}
