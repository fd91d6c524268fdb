/*
 * Sends quick catches' waiting photos to the server in turn and stores each answer on its card.
 * Cards and photos are loaded first, then nextCard picks an unsent card without a failure and send
 * works on it until it succeeds, fails or is no longer wanted. A failure is written on the card
 * itself, which takes it out of the queue until tryAgain clears it, at the start or when the
 * network returns.
 */
import { errorText } from '../../common/loading/LoadState'
import { showToast } from '../../common/popups/toast'
import { addressAt } from '../../location/placeAddress'
import { waitingPhotoOf } from '../../media/picture'
import { type PhotoWay, uploadPhoto } from '../../media/uploads/uploadPhotos'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { whenNetworkReturns } from '../../net/networkReturn'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { uploadCatchPhoto } from '../catchPhotos'
import { handOverPhoto, isPhotoUsed } from './api'
import { answered, isUnsent, placeNamesOf, type QuickCatch } from './quickCatch'
import { forget, quickCatches } from './quickCatches'

/** Hands the photos over one after the other. One that fails does not hold up the next. */
export async function sendQuickCatches(signal: AbortSignal) {
  // whenNetworkReturns is called right away, and the function it returns is what runs on abort.
  signal.addEventListener('abort', whenNetworkReturns(tryAgain))
  // nextCard and toStorage read both stores synchronously, so these must be loaded before the
  // first card is picked.
  await Promise.all([quickCatches.load(), waitingPhotos.load()])
  await tryAgain()
  await sendInTurn(
    nextCard,
    card => {
      // Signing out or removing the card ends its sending, even in the middle of an upload.
      const isWanted = () => session.signedIn && quickCatches.get(card.hash) !== undefined
      return whileWanted(isWanted, signal, life => send(card, life))
    },
    signal,
  )
}

/**
 * Skipping failed cards keeps the same one from being picked again and again.
 */
const nextCard = () =>
  session.signedIn ? quickCatches.items.find(card => isUnsent(card) && !card.failure) : undefined

const tryAgain = () =>
  writeRecords(write => {
    for (const card of quickCatches.items)
      if (card.failure) write.put(quickCatches, { ...card, failure: undefined })
  })

async function send(card: QuickCatch, life: AbortSignal) {
  try {
    await keepTrying(() => handOver(card, life), mayPass, life)
  } catch (error) {
    // After an abort nothing is written: the card may have been removed meanwhile, and this put
    // would bring it back.
    if (!life.aborted) await quickCatches.put({ ...card, failure: errorText(error, '保存失败') })
  }
}

async function handOver(card: QuickCatch, signal: AbortSignal) {
  const { hash, localImg } = card
  const photo = waitingPhotos.get(waitingPhotoOf(localImg) ?? '')
  if (!photo) throw new Error('图片文件不存在')
  // After an upload the server may know the photo from this very card. Without an answer it goes all the same.
  const isFirstUpload = !photo.address && !card.fishPic
  if (isFirstUpload && (await isPhotoUsed(hash, signal).catch(() => false))) {
    showToast('该图片已上传过')
    return writeRecords(write => forget(write, card))
  }
  const address = await uploadPhoto(photo, signal, toStorage)
  const answer = await handOverPhoto(address, hash, signal)
  const names = await findPlaceNames(card)
  // The search for place names gets no signal, so an abort may have come while it ran.
  if (!signal.aborted) await quickCatches.put(answered({ ...card, ...names }, answer))
}

/** The user has not yet said who may know the place, so it doesn't go with the photo. */
const toStorage: PhotoWay = (file, { id, recordId }, options) => {
  // Read from the store at upload time by the record's key. A missing time stays undefined instead
  // of being rounded to NaN.
  const fishTime = quickCatches.get(recordId)?.fishTime
  return uploadCatchPhoto(file, { uploadId: id, fishTime: fishTime && Math.round(fishTime) }, options)
}

/**
 * Without a position or a result this gives undefined, and spreading that leaves the card as it
 * was.
 */
async function findPlaceNames({ position }: QuickCatch) {
  const found = position && (await addressAt(position))
  return found && placeNamesOf(found.names)
}
