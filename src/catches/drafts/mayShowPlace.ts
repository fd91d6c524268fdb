import { type Gcj02, readGcj02 } from '../../base/coordinates'
import { inTurn } from '../../base/inTurn'
import { randomId } from '../../base/randomId'
import { record, text } from '../../base/readers'
import { tellUnsaved } from '../../common/popups/attempt'
import { askYesOrNo } from '../../common/popups/dialogs'
import { inTime } from '../../platform/inTime'
import { logWarning } from '../../platform/log'
import { haversineMeters } from '../../shared/distance'
import { RecordList } from '../../store/RecordList'
import { fetchPublishedCatch, isFarFromWater } from '../api'
import { type CatchDraft, isWaiting, type Version } from './catchDraft'
import { catchDrafts, changeDraft, handOver, isFinished, rewriteDraft } from './catchDrafts'
import { datesOf, isStamped } from './changedDraft'
import { findPublished } from './makerCatches'

/** Milliseconds for which somebody waits who publishes. What isn't checked by then is so before it goes out. */
const patience = 3000

/** Metres. Indoors a phone is often wrong by a hundred. */
const samePlace = 200
const isAt =
  ({ place }: CatchDraft) =>
  (position: Gcj02) =>
    place !== undefined && haversineMeters(position, place.position) < samePlace

/** Places far from any water that the user shows all the same: he is asked once about each. */
const shownAnyway = new RecordList('places_shown_anyway', { read: record({ id: text, position: readGcj02 }) })
const isShownAnyway = (draft: CatchDraft) => shownAnyway.items.some(({ position }) => isAt(draft)(position))
const noteShown = (position: Gcj02) => shownAnyway.put({ id: randomId(), position }).catch(tellUnsaved)

/** The place that others would learn by this draft, and that may be somebody's home. */
async function homeShownBy(draft: CatchDraft, signal: AbortSignal): Promise<Gcj02 | undefined> {
  const { place, showLocation, isShared, catchId, edits } = draft
  const isNew = catchId === undefined || ['place', 'showLocation', 'isShared'].some(each => each in edits)
  if (!place || !showLocation || !isShared || !isNew) return undefined
  await shownAnyway.load()
  if (isShownAnyway(draft)) return undefined
  return (await isFarFromWater(place.position, signal)) ? place.position : undefined
}

/** Asks before a place goes out that is far from any water. Whoever hides it hides it on all that he fills in there. */
export async function mayShowPlace(draft: CatchDraft, signal: AbortSignal): Promise<boolean> {
  const asked = navigator.onLine ? homeShownBy(draft, signal) : undefined
  const home = await (asked && inTime(asked, patience, '未能及时检查位置').catch(() => undefined))
  if (!home) return true
  const isHidden = await askYesOrNo({
    title: '这里离水边较远',
    content: '发布后，所有人都能看到这个位置。如果是在家里拍的，请隐藏位置。',
    confirm: '隐藏位置',
    cancel: '仍然公开',
  })
  if (isHidden === false) await noteShown(home)
  if (isHidden !== true) return isHidden === false
  const open = catchDrafts.items.filter(each => !isFinished(each) && !isWaiting(each) && each.showLocation)
  for (const each of open.filter(each => isAt(each)(home))) await changeDraft(each, { showLocation: false })
  return true
}

/** Of drafts that go out hidden, as nobody could be asked about their place before. */
const hiddenAtFirst = new Set<string>()

/** What was published without a network goes out hidden, if its place is far from any water. */
export async function hideHome(draft: CatchDraft, life: AbortSignal) {
  const home = await homeShownBy({ ...draft, ...draft.handedOver }, life)
  if (!home || life.aborted) return
  // A stamp would tell it all the same.
  if (draft.handedOver?.photos.some(isStamped)) throw new Error('位置离水边较远，请确认是否公开')
  hiddenAtFirst.add(draft.id)
  const hidden = <T extends Version>(version: T, edits: Version['edits']): T => ({
    ...version,
    showLocation: false,
    edits: { ...version.edits, ...edits },
  })
  await rewriteDraft(draft.id, present => {
    const edits = datesOf(present, ['showLocation'])
    return { ...hidden(present, edits), handedOver: present.handedOver && hidden(present.handedOver, edits) }
  })
}

/** Where the user has said so since the app began. */
const keptHidden: Gcj02[] = []
const next = inTurn()

/** Once for each place, however many catches go out from there. `draft` is as it was sent. */
export const askAboutHidden = (draft: CatchDraft) =>
  next(async () => {
    if (!hiddenAtFirst.delete(draft.id) || keptHidden.some(isAt(draft))) return
    if (!isShownAnyway(draft)) {
      const { position } = draft.place!
      const isHidden = await askYesOrNo({
        title: '渔获已发布，位置已隐藏',
        content: '位置离水边较远，可能是家里，所以没有公开。',
        confirm: '保持隐藏',
        cancel: '公开位置',
      })
      if (isHidden !== false) return void keptHidden.push(position)
      await noteShown(position)
    }
    await show(draft).catch(tellUnsaved)
  })

async function show(draft: CatchDraft) {
  const { signal } = new AbortController()
  const id = draft.catchId ?? (await findPublished(draft, signal))
  if (!id) return logWarning('未找到要公开位置的渔获')
  const published = await fetchPublishedCatch(id, signal)
  await changeDraft(published, { showLocation: true })
  await handOver(catchDrafts.get(published.id) ?? published)
}
