/*
 * Takes an angler's photos of caught fish as cards, has the fish on them named in the background,
 * and turns a card into a catch or withdraws it. saveChat stores the cards; cardOf, which answers
 * for them there and in getChat and waitingChat, starts lookAt for a card nobody has looked at,
 * and a later question brings the result. shareChat then links the card to a new or known catch,
 * while cancelChat removes both. Cards live in the database, the set of running looks in memory.
 */
import { listOf, text } from '../../src/base/readers'
import { mostAtOnce } from '../../src/shared/formLimits'
import { serverCode } from '../../src/shared/serverCode'
import type { User } from '../account/users'
import { refuse, seconds } from '../answers'
import type { ServerParts } from '../api'
import { sizedEntry } from '../fish/fishRoutes'
import { clearFish, likelyFishOn, warningIn } from '../fish/recognise'
import { ownPictures, refuseMissing } from '../pictures/ownPictures'
import { catchableSpecies, speciesOfId } from '../world/fish/fish'
import type { Species } from '../world/fish/species'
import { districts } from '../world/geography/districts'
import type { Catch } from './catch'
import { placeFields } from './catchAnswers'
import { atPublication, changeCatch, mergeCatch, removeCatch } from './changeCatch'
import { placeAt } from './placeAt'
import { admitNew } from './publishRoutes'
import type { QuickCatch } from './quickCatches'
import { lately, type SpeciesCount } from './Selection'
import { toldCatch } from './toldCatch'

const mostSpecies = 12

/** Of a card, as the phone knows them. */
const status = { looking: 1, ready: 2, saved: 3 }

/** Photos of caught fish that somebody hands over to have them named, and then saves as catches or withdraws. */
export function quickCatchRoutes(parts: ServerParts) {
  const { api, quickCatches, catches, places, pictures, albumPainter } = parts
  const beingLookedAt = new Set<number>()

  api.get('/v1/catch/verifyHash', { signedIn: true }, ({ params, user }) =>
    quickCatches.isSaved(user.id, params.text('hash') ?? ''),
  )

  api.post('/v1/catch/saveChat', { signedIn: true }, ({ params, user }) => {
    const photos = ownPictures(params, 'picList').slice(0, mostAtOnce)
    // One hash may come as a bare value and several as an array; wrapping and flattening gives a
    // list of either. Photos and hashes are paired by index below, hence the check of the lengths.
    const hashes = listOf(text)([params.all.hashList].flat()) ?? []
    if (photos.length === 0 || photos.length !== hashes.length) refuse('请选择图片')
    refuseMissing(pictures, photos)
    return photos.map((photo, i) => cardOf(quickCatches.add(user.id, hashes[i]!, photo)))
  })

  // A withdrawn card or another angler's is left out without an error, so the answer can be
  // shorter than the list of ids.
  api.get('/v1/catch/getChat', { signedIn: true }, ({ params, user }) =>
    (params.text('ids') ?? '')
      .split(',')
      .slice(0, 100)
      .flatMap(id => quickCatches.find(Number(id), user.id) ?? [])
      .map(cardOf),
  )

  /** For a phone that knows none of their numbers, as it is new. */
  api.get('/v1/catch/waitingChat', { signedIn: true }, ({ user }) =>
    quickCatches.waitingOf(user.id).map(cardOf),
  )

  api.get('/v1/catch/shareChat', { signedIn: true }, ({ params, user, now, request }) => {
    const card =
      quickCatches.find(params.whole('id') ?? 0, user.id) ??
      refuse('这条渔获已不在服务器上，再点“入护”会重新保存', serverCode.gone)
    const seen = toldCatch(params, user, now, [card.picture])
    // Counts as guessed when the angler kept the species that lookAt stored: a card named 301 and
    // sent with 101 gives false.
    const told = { ...seen, isFishGuessed: seen.speciesId === card.speciesId }
    if (card.isInForm)
      return { catchRecordId: String(card.catchId), stoneDes: '这张照片已有渔获，内容保持不变' }
    // The phone may have lost the first answer, and the angler have changed something since.
    const draftId = params.text('draftId')
    // noteCatch deletes a card whose photo was exchanged in the form, and the same photo handed
    // over again gets a card without catchId. The draft number still leads to the catch, where a
    // second one would otherwise be published.
    const known = catches.find(card.catchId ?? catches.idOfDraft(user, draftId), user)
    if (known) changeCatch(parts, known, told, atPublication)
    else admitNew(parts, user, request)
    // Hiding the place from another phone is merged by itself with the present time, so that it
    // holds even when that phone names no edits.
    if (known && !told.showLocation && isOfOther(known, draftId, user))
      mergeCatch(parts, known, { ...known, showLocation: false }, { showLocation: now })
    // Publishing runs inside the transaction of save, so a failure doesn't leave a new catch
    // without the link to its card. A known catch is just linked.
    const id = quickCatches.save(card, () => known?.id ?? catches.publish({ ...told, draftId }))
    return { catchRecordId: String(id), stoneDes: 0 }
  })

  api.get('/v1/catch/cancelChat', { signedIn: true, kind: 'withdrawal' }, ({ params, user }) => {
    const card = quickCatches.find(params.whole('id') ?? 0, user.id)
    if (!card) return
    const published = catches.find(card.catchId, user)
    if (card.isInForm || (published && isOfOther(published, params.text('draftId'), user)))
      return { catchRecordId: String(card.catchId), stoneDes: '这张照片的渔获已发布，不会取消' }
    if (!published) return quickCatches.remove(card)
    // The card needs no removal of its own: its row goes with that of the catch by ON DELETE
    // CASCADE.
    removeCatch(parts, published)
    return { stoneDes: '已取消，入护的渔获也撤回了' }
  })

  api.get('/v1/catch/historyFishLog', { signedIn: true }, ({ params, user }) => {
    // '350200' becomes '3502', and the first district whose code begins so tells the city. Without
    // a matching district the city's list is empty.
    const prefecture = params.text('cityCode')?.slice(0, 4)
    const city = prefecture && districts.find(({ code }) => code.startsWith(prefecture))?.city
    return {
      historyLog: mostCaught(catches.ownOf(user).perSpecies()),
      historyCity: city ? mostCaught(catches.inCity(city).perSpecies(lately)) : [],
    }
  })

  /** Two phones may have the same card, and one has made the catch of it. */
  const isOfOther = ({ id }: Catch, draftId: string | undefined, user: User) =>
    draftId !== undefined && catches.idOfDraft(user, draftId) !== id

  function cardOf(card: QuickCatch) {
    if (!card.isLookedAt) void lookAt(card)
    const { id, hash, picture, position, takenAt, isLookedAt, speciesId, warning, catchId } = card
    const species = speciesOfId(speciesId)
    const place = position && placeAt(places, position)
    return {
      id: String(id),
      hash,
      fishPic: picture,
      stampedList: [picture].filter(pictures.isStamped),
      status: catchId ? status.saved : isLookedAt ? status.ready : status.looking,
      detailId: catchId ? String(catchId) : null,
      ...(species && estimateOf(species)),
      warning,
      fishLengthEs: true,
      fishWeightEs: true,
      ...(place && { ...placeFields(place), cityName: place.city }),
      addressOpen: null,
      fishTime: takenAt === undefined ? null : seconds(takenAt),
      release: 0,
      shareFriends: 1,
    }
  }

  /**
   * Names the fish on the photo; one that is not recognised is left to the angler. When the result can't be stored,
   * the next question about the card tries again.
   */
  async function lookAt({ id, picture }: QuickCatch) {
    if (beingLookedAt.has(id)) return
    // No await stands between the check and this entry, so two questions at once can't start two
    // looks at the same card.
    beingLookedAt.add(id)
    try {
      // When likelyFishOn fails, what warningIn makes of the error is stored like a name, and the
      // card becomes ready without a species.
      const named = likelyFishOn(picture, pictures, albumPainter).then(
        (found = []) => ({ speciesId: clearFish(found) }),
        error => ({ warning: warningIn(error) }),
      )
      quickCatches.named(id, await named)
    } catch (error) {
      console.error('A photo could not be looked at', error)
    } finally {
      beingLookedAt.delete(id)
    }
  }
}

/**
 * Species that aren't catchable drop out before the cut, so they take up none of the twelve
 * places.
 */
const mostCaught = (counts: SpeciesCount[]) =>
  counts
    .flatMap(({ speciesId }) => catchableSpecies.find(({ id }) => id === speciesId) ?? [])
    .slice(0, mostSpecies)
    .map(sizedEntry)

/** A photo has no scale, so the fish counts as a usual one. */
function estimateOf(species: Species) {
  const { fishId, fishName, fishImage, fishLength, fishWeight, protectedAnimal, ...largest } =
    sizedEntry(species)
  return {
    fishId,
    fishName,
    fishImage,
    fishLength,
    fishWeight,
    protectedAnimal,
    maxFishLength: largest.maximumLength,
    maximumWeight: largest.maximumWeight,
  }
}
