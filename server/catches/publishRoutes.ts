/*
 * Registers the routes by which a phone turns photos into catches: it has an upload signed, may
 * ask which fish a photo shows, and then saves the catch. Saving serves new and existing catches
 * alike: an id or a known draft id leads to a change, and otherwise `admitNew` has its say before
 * anything is published. `hideAgain` merges withdrawals only. Uploads and saves both leave notes
 * in `quickCatches`, which ties quick records to the catches that come of them.
 */
import type { FastifyRequest } from 'fastify'
import { convertCoordinates } from '../../src/base/coordinates'
import { laterEdits, notAfter, readEditTimes } from '../../src/base/editTimes'
import { anyText, jsonText, listOf, record, text, wholeNumber } from '../../src/base/readers'
import { photoDecision, photoIn } from '../../src/shared/catchFields'
import { serverCode } from '../../src/shared/serverCode'
import type { User } from '../account/users'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { sizedEntry } from '../fish/fishRoutes'
import { clearFish, likelyFishOn } from '../fish/recognise'
import { ownPictures } from '../pictures/ownPictures'
import { signedUploads } from '../pictures/signedUploads'
import { speciesOfId } from '../world/fish/fish'
import { atPublication, changeCatch, mergeCatch, publishCatch } from './changeCatch'
import { toldCatch } from './toldCatch'

const readHidden = jsonText(listOf(record({ id: text, edits: readEditTimes })))

export function publishRoutes(parts: ServerParts) {
  const { api, catches, quickCatches, pictures, catchWeather, albumPainter } = parts
  const signUpload = signedUploads(parts)

  api.post('/v1/catch/generateSignedUrl', { signedIn: true }, ({ params, user }) => {
    if (params.text('path') !== 'fish-catch') refuse('图片路径有误')
    const signed = signUpload(user.id, params.text('uploadId'))
    const position = params.position()
    // For a quick record the phone names place and time only here.
    quickCatches.notePhoto(user.id, signed.imageUrl, {
      position: position && convertCoordinates(position, 'wgs84'),
      takenAt: params.time('fishTime'),
    })
    return signed
  })

  api.post('/v1/catch/identifyFishUrl', { signedIn: true }, async ({ params }) => {
    const [picture = ''] = ownPictures(params, 'url')
    // Only a missing answer is refused. An empty list passes, so a photo without a fish is
    // answered with no species.
    const found = (await likelyFishOn(picture, pictures, albumPainter)) ?? refuse('图片不存在')
    const clear = clearFish(found)
    return found.map(({ fishId }) => ({ ...sizedEntry(speciesOfId(fishId)!), isClear: fishId === clear }))
  })

  api.post('/v1/catch/save', { signedIn: true }, ({ params, user, now, request }) => {
    const draftId = params.text('draftId')
    // Asked before anything is looked up, so that a late repeat of a deleted draft can't publish
    // it anew.
    if (catches.isGone(user, draftId)) refuse('渔获已删除', serverCode.gone)
    const edited = params.whole('id')
    // A phone whose first answer was lost sends the draft again without a catch id; the draft id
    // then leads to the catch that is already there.
    const known = edited ?? catches.idOfDraft(user, draftId)
    if (known === undefined) admitNew(parts, user, request)
    const told = toldCatch(params, user, now)
    // An edit by id counts as made now, a repeated draft as made at publication, so the repeat
    // can't undo what was edited since.
    if (known !== undefined) changeCatch(parts, ownCatch(known, user), told, edited ? now : atPublication)
    const saved = ownCatch(known ?? publishCatch(parts, { ...told, draftId }), user)
    catchWeather.keep(saved)
    // One hash may come as a bare value, several as an array; both become a list. Hashes belong to
    // photos by position, so a photo beyond the list's end gets undefined.
    const hashes = listOf(anyText)([params.all.hashList].flat()) ?? []
    quickCatches.noteCatch(saved, new Map(told.photos.map((picture, i) => [picture, hashes[i]])))
  })

  /** Phones repeat what was hidden lately, as a backup that was put back doesn't know it. What was shown since stays. */
  api.post('/v1/catch/hideAgain', { signedIn: true, kind: 'withdrawal' }, ({ params, user, now }) => {
    for (const { id, edits } of readHidden(params.text('catches')) ?? []) {
      const known = catches.find(catches.idOfDraft(user, id) ?? wholeNumber(id), user)
      if (known?.userId !== user.id) continue
      const times = catches.editsOf(known.id)
      const news = laterEdits(times, notAfter(now, edits, times))
      const photos = known.photos.filter(photo => !(photoDecision(photo) in news))
      const takenOff = Object.entries(news).filter(([each]) => photoIn(each))
      // The place that was corrected isn't known here any more, and a catch keeps its last photo: nobody sees these.
      const showLocation = Math.max(news.showLocation ?? 0, news.place ?? 0)
      // If the last two photos were taken off at times 5 and 8, no photo is left, both times go
      // into the maximum, and sharing ends as of 8. With one photo left, only `news.isShared`
      // counts.
      const lastPhoto = photos.length === 0 ? takenOff.map(([, time]) => time) : []
      const isShared = Math.max(news.isShared ?? 0, ...lastPhoto)
      const hidden = { ...known, showLocation: false, isShared: false, photos }
      mergeCatch(parts, known, hidden, { showLocation, isShared, ...Object.fromEntries(takenOff) })
    }
  })

  function ownCatch(id: number, user: User) {
    const found = catches.find(id, user) ?? refuse('渔获不存在或已删除', serverCode.gone)
    return found.userId === user.id ? found : refuse('只能编辑自己的渔获')
  }
}

/** A catch that isn't there yet. Who is banned may still change his others, and nobody has too many of those. */
export function admitNew({ anglers, door }: ServerParts, { id }: User, { ip }: FastifyRequest) {
  if (anglers.silenceOf(id) === 'banned') refuse('您已被封禁，暂时不能发布渔获')
  door.enter('catch', { userId: id, ip })(0)
}
