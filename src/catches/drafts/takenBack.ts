import { webAddressOf } from '../../media/picture'
import { photoDecision, photoIn } from '../../shared/catchFields'
import { type CatchDraft, wordsOf } from './catchDraft'
import { datesOf } from './changedDraft'

/**
 * A draft that its user has given up. Where it was an edit, it tells the catch as it was before, as the edit may have
 * arrived. That never shows a place: whoever has touched it, or who sees it, finds it hidden. Photos that he has taken
 * off are gone from the server.
 */
export function takenBack(draft: CatchDraft): CatchDraft {
  const given: CatchDraft = { ...draft, handedOver: undefined, end: 'withdrawn', why: undefined }
  const { catchId, card, before, handedOver, photos, tried } = draft
  if (catchId === undefined || card) return given
  const told = handedOver?.edits ?? draft.edits
  const left = before?.photos.filter(photo => !(photoDecision(photo) in told)) ?? []
  const undone = Object.entries(before ? told : {}).flatMap(([each, time]) => {
    const photo = photoIn(each)
    if (photo === undefined) return [[each, time + 1]]
    const isAdded = !before?.photos.includes(photo) && left.length > 0
    return isAdded ? [[photoDecision(webAddressOf(photo) ?? photo), time + 1]] : []
  })
  const mayHide = !before || ['place', 'showLocation', 'isShared'].some(each => each in told)
  return {
    ...given,
    ...(before && wordsOf(before)),
    // With none of them left, the catch keeps those that it has.
    photos:
      left.length > 0
        ? left
        : [tried?.photo ?? [], photos.flatMap(photo => webAddressOf(photo) ?? [])].flat(),
    ...(mayHide && { showLocation: false }),
    edits: { ...Object.fromEntries(undone), ...(mayHide && datesOf(draft, ['showLocation'])) },
  }
}
