import {
  anyRecord,
  listOf,
  named,
  optional,
  orElse,
  type Reader,
  record,
  text,
  yesNo,
} from '../../base/readers'
import { waitingPhotoOf } from '../../media/picture'
import { catchParts, photoPart } from '../../shared/catchEdits'
import { RecordList } from '../../store/RecordList'
import { cardStatus, readCardAnswer } from './cardAnswer'
import { type CatchDraft, catchDraft } from './catchDraft'
import { readPublishedCatch } from './publishedCatch'

const readDraft = record(catchDraft)

/** How older versions noted what had become of a draft. */
const readFormer = record({
  catchId: optional(text),
  photos: orElse(listOf(text), []),
  isQueued: named(['isQueued', 'isSent'], orElse(yesNo, false)),
  isTried: named(['isTried', 'isSent'], orElse(yesNo, false)),
  refusal: optional(text),
  place: orElse(anyRecord, {}),
  isShared: orElse(yesNo, true),
})

/** Also as older versions have stored it. */
export const readStoredDraft: Reader<CatchDraft> = row => {
  const stored = anyRecord(row)
  const former = stored && !stored.state && readFormer(stored)
  if (!former) return readDraft(stored)
  const { catchId, photos, isQueued, isTried, refusal, isShared } = former
  const showLocation = yesNo(former.place.showLocation) ?? false
  const state = isQueued ? { is: 'queued' } : refusal ? { is: 'refused', why: refusal } : { is: 'open' }
  const edits = catchId || isTried ? someTimeAgo({ photos, showLocation, isShared }) : {}
  return readDraft({ ...stored, isTried, showLocation, state, edits })
}

/**
 * Nobody noted then which parts the user had changed. All count as changed, before any change that has a time; but
 * that others may see something is no news, nor are photos that the catch had already.
 */
function someTimeAgo({
  photos,
  showLocation,
  isShared,
}: Pick<CatchDraft, 'photos' | 'showLocation' | 'isShared'>) {
  const seen = [...(showLocation ? ['showLocation'] : []), ...(isShared ? ['isShared'] : [])]
  const added = photos.filter(photo => waitingPhotoOf(photo))
  const parts = [...catchParts, ...added.map(photoPart)].filter(part => !seen.includes(part))
  return Object.fromEntries(parts.map(part => [part, 1]))
}

/** The cards of the quick record lay in a list of their own, in the server's words. */
const readFormerCard: Reader<CatchDraft> = row => {
  const { hash, localImg, addressOpen = 0 } = anyRecord(row) ?? {}
  const told = readPublishedCatch({ ...anyRecord(row), id: hash, picList: [localImg], addressOpen })
  const answer = readCardAnswer(row)
  if (!told || !answer) return undefined
  const { card, fish, status } = answer
  const isTried = card.id !== undefined
  return {
    ...told,
    id: card.hash,
    catchId: undefined,
    fish,
    card,
    isTried,
    edits: isTried ? someTimeAgo(told) : {},
    state: { is: status === cardStatus.saved || status === cardStatus.cancelled ? 'published' : 'open' },
  }
}

/** Each goes from here into the present list. */
export const formerCards = new RecordList<CatchDraft>('quick_catches', { read: readFormerCard })
