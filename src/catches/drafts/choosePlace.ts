import type { CatchSummary } from '../../caught/catchSummary'
import type { LocationPrivacyProps } from '../../location/LocationPrivacyModel'
import { isAtSameShore } from '../../location/nearness'
import { locationPrivacyPage } from '../../location/pages'
import { push } from '../../navigation/stack'
import { recordOwner } from '../../store/recordOwner'
import { fetchCatchRecords } from '../records/api'
import type { CatchDraft } from './catchDraft'
import { changeDraft } from './catchDrafts'
import { notePlaceOfDay, placeOfDay } from './placeOfDay'
import { lastChoice, noteChoice } from './shownPlaces'

/** How the user has chosen on another phone, as far as an answer has told; and for whom it was asked. */
let elsewhere: { owner: string; isShown?: boolean } | undefined

/**
 * Whoever hides his places shall not show the first one from a new phone because he has overlooked the choice. Asked
 * while he still takes or chooses the photo.
 */
export function learnChoice() {
  const owner = recordOwner()
  if (lastChoice() !== undefined || (elsewhere?.owner === owner && elsewhere.isShown !== undefined)) return
  const asked: typeof elsewhere = { owner }
  elsewhere = asked
  const tell = ({ items: [newest] }: { items: readonly CatchSummary[] }) => {
    // Nobody has chosen anything before his first catch.
    asked.isShown = newest ? (newest.showLocation ?? false) : true
  }
  fetchCatchRecords({}, 'time', 1, new AbortController().signal).then(tell, () => undefined)
}

/** Nothing is shown before the phone knows how he has chosen last. */
const usualChoice = () =>
  lastChoice() ?? (elsewhere?.owner === recordOwner() ? elsewhere.isShown : undefined) ?? false

/** Lets the user say where it was caught, and whether others may know. Gives whether he has. */
export async function choosePlace(
  draft: CatchDraft,
  beginning: Omit<LocationPrivacyProps, 'time' | 'showLocation'> & { showLocation?: boolean },
): Promise<boolean> {
  const isShown = beginning.showLocation ?? usualChoice()
  const chosen = await push(locationPrivacyPage, {
    ...(!beginning.position && placeOfDay(draft)),
    ...beginning,
    showLocation: isShown,
    time: draft.fishTime,
  })
  if (!chosen) return false
  const { showLocation, ...place } = chosen
  notePlaceOfDay(draft, place)
  if (showLocation !== beginning.showLocation) noteChoice(showLocation)
  const { place: former } = draft
  // Who has left the pin where a photo was taken goes by the photo.
  const photo = former && isAtSameShore(former.position, place.position) ? former.photo : undefined
  await changeDraft(draft, { place: { ...place, photo }, showLocation })
  return true
}
