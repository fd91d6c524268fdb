import {
  anyRecord,
  listOf,
  named,
  oneOf,
  optional,
  orElse,
  type Reader,
  record,
  text,
  yesNo,
} from '../../base/readers'
import { waitingPhotoOf } from '../../media/picture'
import { decisions, photoDecision } from '../../shared/catchFields'
import { RecordList } from '../../store/RecordList'
import { cardStatus, readCardAnswer } from './cardAnswer'
import { type CatchDraft, catchDraft, triedAs, versionOf } from './catchDraft'
import { readPublishedCatch } from './publishedCatch'

const readDraft = record(catchDraft)

/** How older versions noted what had become of a draft. */
const state = oneOf('open', 'queued', 'refused', 'published', 'withdrawn')
const readFormer = record({
  catchId: optional(text),
  photos: orElse(listOf(text), []),
  state: optional(record({ is: state, why: optional(text) })),
  isTried: named(['isTried', 'isSent'], orElse(yesNo, false)),
  isQueued: named(['isQueued', 'isSent'], orElse(yesNo, false)),
  refusal: optional(text),
  place: orElse(anyRecord, {}),
  isShared: orElse(yesNo, true),
})

/** Also as older versions have stored it. */
export const readStoredDraft: Reader<CatchDraft> = row => {
  const stored = anyRecord(row)
  const former = stored && (stored.state || !('handedOver' in stored)) && readFormer(stored)
  if (!former) return readDraft(stored)
  const { catchId, photos, state, isTried, isQueued, refusal, isShared } = former
  const showLocation = yesNo(former.place.showLocation) ?? false
  const isKnown = catchId !== undefined || isTried
  const draft = readDraft({
    ...(!state && { showLocation, edits: isKnown ? someTimeAgo({ photos, showLocation, isShared }) : {} }),
    ...stored,
    // Of this version, before the server went back to an older one for a while.
    handedOver: undefined,
    end: undefined,
  })
  if (!draft) return undefined
  const is = state?.is ?? (isQueued ? 'queued' : 'open')
  return {
    ...draft,
    ...(is === 'queued' && { handedOver: versionOf(draft) }),
    ...(isTried && { tried: triedAs(draft) }),
    ...((is === 'published' || is === 'withdrawn') && { end: is }),
    why: state ? state.why : refusal,
  }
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
  const parts = [...decisions, ...added.map(photoDecision)].filter(part => !seen.includes(part))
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
    before: undefined,
    tried: isTried ? triedAs(told) : undefined,
    edits: isTried ? someTimeAgo(told) : {},
    end: status === cardStatus.saved || status === cardStatus.cancelled ? 'published' : undefined,
  }
}

/** Each goes from here into the present list. */
export const formerCards = new RecordList<CatchDraft>('quick_catches', { read: readFormerCard })
