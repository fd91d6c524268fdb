/*
 * Brings the cards that wait on our own server into the drafts of this phone, and drops those that
 * have gone from there. The answer is read card by card into drafts, then compared with the stored
 * ones in a single write. It runs for the user who is signed in at the start.
 */
import { when } from 'mobx'
import { anyRecord, type Reader } from '../../base/readers'
import { photosOf } from '../../media/uploads/waitingPhotos'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { whileWanted } from '../../net/sendInTurn'
import { deployment } from '../../platform/deployment'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { answered, readCardAnswer } from './cardAnswer'
import { fetchWaitingCards } from './cardApi'
import { type CatchDraft, newDraft } from './catchDraft'
import { catchDrafts, forgetDraft, isFinished, loadDrafts, quickCards } from './catchDrafts'
import { readPublishedCatch } from './publishedCatch'

/** For a service. Photos that another phone has handed over wait here, too: that phone may have gone. */
export async function followOtherCards(signal: AbortSignal) {
  const { userId } = session
  const isHere = () => session.signedIn && session.userId === userId
  if (deployment.ownServer)
    await whileWanted(isHere, signal, async life => {
      const cards = await keepTrying(() => fetchWaitingCards(life), mayPass, life)
      // The comparison needs the stored drafts in memory; without them, known cards would be put
      // again under new random ids.
      await loadDrafts()
      life.throwIfAborted()
      await takeOver(cards.flatMap(card => readCard(card) ?? []))
    })
  // Keeps the service pending until the user changes, also where nothing is fetched.
  await when(() => !isHere(), { signal })
}

/** What the other phone has finished or given up meanwhile goes, unless the user has gone on with it here. */
const takeOver = (waiting: readonly CatchDraft[]) =>
  writeRecords(write => {
    // Compared by hash, as a card has no id until the server has its photo.
    const known = new Set(quickCards().map(({ card }) => card!.hash))
    for (const draft of waiting) if (!known.has(draft.card!.hash)) write.put(catchDrafts, draft)
    const left = new Set(waiting.map(({ card }) => card!.id))
    for (const draft of quickCards()) {
      // With cards 7 and 9 waiting, and 7 and 8 here without photos of their own, 9 is added and 8
      // forgotten.
      const isFromElsewhere = draft.card!.id !== undefined && photosOf('catch', draft.id).length === 0
      if (isFromElsewhere && !left.has(draft.card!.id) && !draft.handedOver && !isFinished(draft))
        forgetDraft(write, draft)
    }
  })

const readCard: Reader<CatchDraft> = value => {
  const answer = readCardAnswer(value)
  const photo = answer?.card.fishPic
  const told = readPublishedCatch({ ...anyRecord(value), id: answer?.card.id, picList: [photo] })
  // A card without a photo or readable details is left out, and the others still come in.
  if (!answer || !photo || !told) return undefined
  const { fishTime, place, stamped } = told
  const draft = newDraft({
    photos: [photo],
    stamped,
    fishTime,
    place: place && { ...place, photo },
    card: answer.card,
  })
  // Adds the server's fish as a guess, unless it is a protected one.
  return answered(draft, answer)
}
