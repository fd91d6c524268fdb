import { compareStructural } from 'mobx'
import { lengthAt, roughWeight, weightAt } from '../../fish/usualSize'
import { webAddressOf } from '../../media/picture'
import { serverNow } from '../../net/serverClock'
import { catchParts, type PartFields, photoPart } from '../../shared/catchEdits'
import type { CatchDraft } from './catchDraft'

export const partFields: PartFields<CatchDraft> = {
  fish: ['fish', 'isFishGuessed'],
  fishTime: ['fishTime'],
  content: ['content'],
  fishLength: ['fishLength', 'fishLengthEs'],
  fishWeight: ['fishWeight', 'fishWeightEs'],
  waterDepth: ['waterDepth'],
  place: ['place'],
  showLocation: ['showLocation'],
  isReleased: ['isReleased'],
  isShared: ['isShared'],
}

/** A draft as its user has changed it. */
export function changedDraft(draft: CatchDraft, changes: Partial<CatchDraft>): CatchDraft {
  const isAboutSize = 'fish' in changes || 'fishLength' in changes || 'fishWeight' in changes
  const after = { ...draft, ...changes, ...(isAboutSize && estimates({ ...draft, ...changes })) }
  const isKnown = draft.isTried || draft.catchId !== undefined
  if (!isKnown) return draft.state.is === 'queued' ? { ...after, state: { is: 'open' } } : after
  const now = serverNow()
  // Whoever looks at the place and leaves it hidden has said so, whatever his other phone may say.
  const isHiddenAnew = ('place' in changes || 'showLocation' in changes) && !after.showLocation
  const parts = [...changedParts(draft, after), ...(isHiddenAnew ? ['showLocation'] : [])]
  const edits = Object.fromEntries(parts.map(part => [part, now]))
  return { ...after, edits: { ...draft.edits, ...edits } }
}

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

function changedParts(before: CatchDraft, after: CatchDraft): string[] {
  const parts: string[] = catchParts.filter(part =>
    partFields[part].some(field => !compareStructural(before[field], after[field])),
  )
  const isSame = (photo: string) => before.photos.includes(photo) && after.photos.includes(photo)
  const photos = [...before.photos, ...after.photos].filter(photo => !isSame(photo))
  // The leave to see a place is for this one alone.
  const isShownNow = parts.includes('showLocation') && after.showLocation
  // One that is taken off is soon forgotten here, and the server knows its address.
  const names = photos.map(photo => photoPart(webAddressOf(photo) ?? photo))
  return [...parts, ...(isShownNow ? ['place'] : []), ...names]
}
