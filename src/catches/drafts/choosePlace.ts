import { dayOf } from '../../base/chinaTime'
import type { LocationPrivacyProps } from '../../location/LocationPrivacyModel'
import { stillThere } from '../../location/locationFix'
import { locationPrivacyPage } from '../../location/pages'
import { isAtSameShore } from '../../location/resolvePlace'
import { push } from '../../navigation/stack'
import { trueNow } from '../../net/serverClock'
import { recordOwner } from '../../store/recordOwner'
import type { CatchDraft } from './catchDraft'
import { changeDraft } from './catchDrafts'

/** Where the user has last said that something was caught, and on which day. */
let last: (Pick<LocationPrivacyProps, 'position' | 'address'> & { owner: string; day: string }) | undefined

/** In the evening the photos of a day mostly come from one place, and he need not look for it each time. */
function sameDaysPlace({ fishTime }: CatchDraft) {
  const isOver = fishTime !== undefined && trueNow() - fishTime > stillThere
  if (!last || !isOver || last.owner !== recordOwner() || last.day !== dayOf(fishTime)) return undefined
  const { position, address } = last
  return { position, address }
}

/** Lets the user say where it was caught, and whether others may know. Gives whether he has. */
export async function choosePlace(
  draft: CatchDraft,
  beginning: Omit<LocationPrivacyProps, 'time'>,
): Promise<boolean> {
  const { fishTime, place: former } = draft
  const chosen = await push(locationPrivacyPage, {
    ...(!beginning.position && sameDaysPlace(draft)),
    ...beginning,
    time: fishTime,
  })
  if (!chosen) return false
  const { showLocation, ...place } = chosen
  const { position, address } = place
  if (fishTime !== undefined) last = { position, address, owner: recordOwner(), day: dayOf(fishTime) }
  // Who has left the pin where a photo was taken goes by the photo.
  const photo = former && isAtSameShore(former.position, position) ? former.photo : undefined
  await changeDraft(draft, { place: { ...place, photo }, showLocation })
  return true
}
