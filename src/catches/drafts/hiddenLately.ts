import { compareStructural, when } from 'mobx'
import { dayMs, hourMs } from '../../base/chinaTime'
import { type EditTimes, readEditTimes } from '../../base/editTimes'
import { record, text } from '../../base/readers'
import { webAddressOf } from '../../media/picture'
import { fetchDone } from '../../net/answer'
import { apiRequest } from '../../net/api'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { serverNow } from '../../net/serverClock'
import { deployment } from '../../platform/deployment'
import { logWarning } from '../../platform/log'
import { photoIn } from '../../shared/catchFields'
import { RecordList } from '../../store/RecordList'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import type { CatchDraft, CatchWords, Version } from './catchDraft'
import type { Audience } from './publishedCatch'

/** So long a server may have forgotten it: whoever loses one puts back a backup of the last days. */
const kept = 30 * dayMs

/**
 * The user's catches of which he has lately hidden the place, a photo or all, and when he did. One whose number the phone has
 * never heard goes by the id of its draft.
 */
const hiddenLately = new RecordList('hidden_catches', {
  read: record({ id: text, edits: readEditTimes }),
})

/** On a full phone it is not noted: the server knows it all the same. */
export async function noteHidden(id: string, edits: EditTimes) {
  if (Object.keys(edits).length === 0) return
  try {
    await hiddenLately.load()
    await hiddenLately.put({ id, edits: { ...hiddenLately.get(id)?.edits, ...edits } })
  } catch (error) {
    logWarning('未能记下隐藏的渔获', error)
  }
}

/**
 * When an edit has hidden the place or all; 0 for what it shows, which takes back that it was hidden before. A place that
 * was corrected and photos that were taken off are gone for others, too.
 */
export function hiddenBy(
  { showLocation, isShared, place, photos, edits }: Version,
  before?: CatchWords,
): EditTimes {
  const isMoved = before?.place && !compareStructural(before.place, place)
  const shown = photos.map(photo => webAddressOf(photo) ?? photo)
  const ofPhotos = Object.entries(edits).flatMap(([decision, time]) => {
    const photo = photoIn(decision)
    return photo === undefined ? [] : [[decision, shown.includes(photo) ? 0 : time]]
  })
  return {
    ...(edits.showLocation && { showLocation: showLocation ? 0 : edits.showLocation }),
    ...(edits.isShared && { isShared: isShared ? 0 : edits.isShared }),
    ...(isMoved && edits.place && { place: edits.place }),
    ...Object.fromEntries(ofPhotos),
  }
}

/**
 * What may go out ahead of an edit: that it hides the place, or all. A corrected place or a photo that is taken off would
 * hide the whole catch until the rest arrives.
 */
export const hidingIn = ({ showLocation, isShared, edits }: Version): EditTimes => ({
  ...(!showLocation && edits.showLocation && { showLocation: edits.showLocation }),
  ...(!isShared && edits.isShared && { isShared: edits.isShared }),
})

/** What was handed over hides something that others may still see. */
export const isHiding = ({ handedOver }: CatchDraft) =>
  handedOver !== undefined && Object.keys(hidingIn(handedOver)).length > 0

/** Who may see a catch, as the user has said it here last. */
export async function saidLately(id: string): Promise<Audience> {
  await hiddenLately.load()
  const { showLocation, isShared } = hiddenLately.get(id)?.edits ?? {}
  return {
    showLocation: showLocation === undefined ? undefined : showLocation === 0,
    isShared: isShared === undefined ? undefined : isShared === 0,
  }
}

const isOver = ({ edits }: { edits: EditTimes }) => Math.max(...Object.values(edits)) < serverNow() - kept

/**
 * For a service. What is hidden goes out at once, and again at each start and twice a day: a server that was put back to
 * an earlier day would else show it to everybody. Only our own hears of it.
 */
export async function hideAgain(signal: AbortSignal) {
  await when(() => session.signedIn, { signal })
  const { userId } = session
  await hiddenLately.load()
  await writeRecords(write => {
    for (const each of hiddenLately.items) if (isOver(each)) write.remove(hiddenLately, each.id)
  })
  const all = () => JSON.stringify(hiddenLately.items)
  let told = all()
  const tell = () => {
    told = all()
    return fetchDone(apiRequest('/v1/catch/hideAgain', { catches: told }, { signal }), '隐藏渔获失败')
  }
  if (deployment.ownServer && hiddenLately.items.length > 0)
    await keepTrying(tell, mayPass, signal).catch(error => logWarning('未能再次确认隐藏的渔获', error))
  const isNews = () => !session.signedIn || session.userId !== userId || all() !== told
  await when(isNews, { signal, timeout: 12 * hourMs }).catch(() => undefined)
}
