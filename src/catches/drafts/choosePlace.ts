import type { LocationPrivacyProps } from '../../location/LocationPrivacyModel'
import { locationPrivacyPage } from '../../location/pages'
import { isAtSameShore } from '../../location/resolvePlace'
import { lastChoice, noteChoice } from '../../location/shownPlaces'
import { push } from '../../navigation/stack'
import { inTime } from '../../platform/inTime'
import { fetchCatchRecords } from '../records/api'
import type { CatchDraft } from './catchDraft'
import { changeDraft } from './catchDrafts'
import { notePlaceOfDay, placeOfDay } from './placeOfDay'

/** Milliseconds for which the page waits to hear how the user has chosen on another phone. */
const patience = 2000

/** Whoever hides his places shall not show the first one from a new phone because he has overlooked the choice. */
async function isNewestShown(): Promise<boolean | undefined> {
  const { signal } = new AbortController()
  const asked = inTime(fetchCatchRecords({}, 'time', 1, signal), patience, '最近的渔获未能及时查到')
  const newest = await asked.catch(() => undefined)
  return newest?.items[0]?.isPlaceShown
}

/** Lets the user say where it was caught, and whether others may know. Gives whether he has. */
export async function choosePlace(
  draft: CatchDraft,
  beginning: Omit<LocationPrivacyProps, 'time'>,
): Promise<boolean> {
  const isShown = beginning.showLocation ?? lastChoice() ?? (await isNewestShown())
  const chosen = await push(locationPrivacyPage, {
    ...(!beginning.position && placeOfDay(draft)),
    ...beginning,
    showLocation: isShown,
    time: draft.fishTime,
  })
  if (!chosen) return false
  const { showLocation, ...place } = chosen
  notePlaceOfDay(draft, place)
  if (beginning.showLocation === undefined) noteChoice(showLocation)
  const { place: former } = draft
  // Who has left the pin where a photo was taken goes by the photo.
  const photo = former && isAtSameShore(former.position, place.position) ? former.photo : undefined
  await changeDraft(draft, { place: { ...place, photo }, showLocation })
  return true
}
