import { compareStructural } from 'mobx'
import type { EditTimes } from '../../base/editTimes'
import { lengthAt, roughWeight, weightAt } from '../../fish/usualSize'
import { waitingPhotoOf, webAddressOf } from '../../media/picture'
import { serverNow } from '../../net/serverClock'
import { decisions, fieldsOf, type OwnFields, photoDecision } from '../../shared/catchFields'
import { stampMark } from '../../shared/stampMark'
import { type CatchDraft, type CatchWords, versionOf } from './catchDraft'

/** Where a draft has what the table of fields leaves open. */
export const ownFields: OwnFields<CatchWords> = { fish: ['fish'], place: ['place'] }

/**
 * A draft as its user has changed it. What he changes on a card that has been handed over goes along with it, unless he
 * hides a place that a stamp on its photo tells: about that he is asked when he hands it over again.
 */
export function changedDraft(present: CatchDraft, changes: Partial<CatchDraft>): CatchDraft {
  const draft = takenUpAgain(present)
  const isAboutSize = 'fish' in changes || 'fishLength' in changes || 'fishWeight' in changes
  const after = { ...draft, ...changes, ...(isAboutSize && estimates({ ...draft, ...changes })) }
  const isKnown = draft.catchId ?? draft.handedOver ?? draft.tried
  if (isKnown === undefined) return after
  // Whoever looks at the place and leaves it hidden has said so, whatever his other phone may say.
  const isHiddenAnew = ('place' in changes || 'showLocation' in changes) && !after.showLocation
  const decided = [...changedDecisions(draft, after), ...(isHiddenAnew ? ['showLocation'] : [])]
  const edited = { ...after, edits: { ...draft.edits, ...datesOf(draft, decided) } }
  if (!draft.card || !draft.handedOver) return edited
  const isTold = draft.showLocation && !after.showLocation && after.photos.some(isStamped)
  return { ...edited, handedOver: isTold ? undefined : versionOf(edited) }
}

/** Whether a photo that waits on this phone bears a stamp with its place. */
export const isStamped = (photo: string) => waitingPhotoOf(photo)?.startsWith(stampMark) ?? false

/** What takes an edit back goes out all the same, when its user begins another one before. */
const takenUpAgain = (draft: CatchDraft): CatchDraft =>
  draft.end === 'withdrawn' && !draft.card
    ? { ...draft, end: undefined, handedOver: versionOf(draft) }
    : draft

/** Later than all that the server knows: a clock may have been wrong, this one or that of the server. */
export const datesOf = ({ known, edits }: CatchDraft, decided: readonly string[]): EditTimes =>
  Object.fromEntries(
    decided.map(each => [
      each,
      Math.max(Math.floor(serverNow()), ...later(known[each]), ...later(edits[each])),
    ]),
  )

const later = (time?: number) => (time === undefined ? [] : [time + 1])

/** What nobody has measured follows from what somebody has, else it is that of a usual fish of the species. */
function estimates(draft: CatchDraft): Partial<CatchDraft> {
  const usualFish = draft.fish ?? {}
  const length = draft.fishLengthEs ? undefined : draft.fishLength
  const weight = draft.fishWeightEs ? undefined : draft.fishWeight
  const usual = weightAt(length, usualFish)
  return {
    ...(draft.fishLengthEs && { fishLength: lengthAt(weight, usualFish) }),
    ...(draft.fishWeightEs && { fishWeight: usual && roughWeight(usual) }),
  }
}

function changedDecisions(before: CatchDraft, after: CatchDraft): string[] {
  const isChanged = (decision: string) =>
    fieldsOf(decision, ownFields).some(field => !compareStructural(before[field], after[field]))
  const changed = decisions.filter(isChanged)
  const isSame = (photo: string) => before.photos.includes(photo) && after.photos.includes(photo)
  const photos = [...before.photos, ...after.photos].filter(photo => !isSame(photo))
  // The leave to see a place is for this one alone.
  const isShownNow = changed.includes('showLocation') && after.showLocation
  // One that is taken off is soon forgotten here, and the server knows its address.
  const names = photos.map(photo => photoDecision(webAddressOf(photo) ?? photo))
  return [...changed, ...(isShownNow ? ['place'] : []), ...names]
}
