import type { LocationPrivacyProps } from '../../location/LocationPrivacyModel'
import { locationPrivacyPage } from '../../location/pages'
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
  await changeDraft(draft, { place, showLocation })
  return true
}
