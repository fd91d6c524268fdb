import type { LocationPrivacyProps } from '../../location/LocationPrivacyModel'
import { locationPrivacyPage } from '../../location/pages'
import { isAtSameShore } from '../../location/resolvePlace'
import { push } from '../../navigation/stack'
import type { CatchDraft } from './catchDraft'
import { changeDraft } from './catchDrafts'

/** Lets the user say where it was caught, and whether others may know. Gives whether he has. */
export async function choosePlace(
  draft: CatchDraft,
  beginning: Omit<LocationPrivacyProps, 'time'>,
): Promise<boolean> {
  const chosen = await push(locationPrivacyPage, { ...beginning, time: draft.fishTime })
  if (!chosen) return false
  const { showLocation, ...place } = chosen
  const { place: former } = draft
  // Who has left the pin where a photo was taken goes by the photo.
  const photo = former && isAtSameShore(former.position, place.position) ? former.photo : undefined
  await changeDraft(draft, { place: { ...place, photo }, showLocation })
  return true
}
