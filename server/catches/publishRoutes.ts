import { convertCoordinates } from '../../src/base/coordinates'
import { anyText, listOf } from '../../src/base/readers'
import { catchLimits } from '../../src/catches/publish/catchLimits'
import type { User } from '../account/users'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { sizedEntry } from '../fish/fishRoutes'
import { likelyFish } from '../fish/recognise'
import type { Params } from '../params'
import { ownPictures } from '../pictures/ownPictures'
import { signedUploads } from '../pictures/signedUploads'
import { speciesOfId } from '../world/fish/fish'
import type { Anglers } from './anglers'
import type { NewCatch } from './catches'

const { longest, photos: mostPictures } = catchLimits
/** Letters: lists show an address in one line. */
const longestAddress = 100

export function publishRoutes(parts: ServerParts) {
  const { api, catches, quickCatches, anglers, pictures, office } = parts
  const signUpload = signedUploads(parts)

  api.post('/v1/catch/generateSignedUrl', { signedIn: true }, ({ params, user }) => {
    if (params.text('path') !== 'fish-catch') refuse('图片路径有误')
    const signed = signUpload(user.id, params.text('uploadId'))
    const position = params.position()
    // For a quick record the phone names place and time only here.
    quickCatches.notePhoto(signed.imageUrl, {
      position: position && convertCoordinates(position, 'wgs84'),
      takenAt: params.time('fishTime'),
    })
    return signed
  })

  api.post('/v1/catch/identifyFishUrl', { signedIn: true }, async ({ params }) => {
    const [picture = ''] = ownPictures(params, 'url')
    const jpeg = (await pictures.read(picture.replace('/files/', ''))) ?? refuse('图片不存在')
    return (await likelyFish(Buffer.from(jpeg), office)).map(({ fishId }) => sizedEntry(speciesOfId(fishId)!))
  })

  api.post('/v1/catch/save', { signedIn: true }, ({ params, user, now }) => {
    refuseBanned(anglers, user)
    const draftId = params.text('draftId')
    const known = params.whole('id') ?? catches.idOfDraft(user, draftId)
    const before = known === undefined ? undefined : ownCatch(known, user)
    const made = toldCatch(params, user, now)
    if (before) catches.edit(before.id, made)
    const id = before?.id ?? catches.publish({ ...made, draftId })
    quickCatches.noteCatch({ ...made, id }, listOf(anyText)([params.all.hashList].flat()) ?? [])
    const gone = before?.pictures.filter(each => !made.pictures.includes(each)) ?? []
    pictures.remove(gone, user.id)
  })

  function ownCatch(id: number, user: User) {
    const found = catches.find(id, user) ?? refuse('渔获不存在或已删除', 404)
    return found.userId === user.id ? found : refuse('只能编辑自己的渔获')
  }
}

export function refuseBanned(anglers: Anglers, { id }: User) {
  if (anglers.silenceOf(id) === 'banned') refuse('您已被封禁，暂时不能发布渔获')
}

/** What the angler tells of a catch, from any page. */
export function toldCatch(
  params: Params,
  user: User,
  now: number,
  shown = ownPictures(params, 'fishList').slice(0, mostPictures),
) {
  if (shown.length === 0) refuse('请先上传渔获图片')
  const species = speciesOfId(params.text('fishId')) ?? refuse('请选择鱼种')
  const position = params.position() ?? refuse('请选择位置')
  const content = params.text('content') ?? ''
  if (content.length > longest) refuse(`描述最多${longest}个字`)
  return {
    userId: user.id,
    speciesId: species.id,
    position: convertCoordinates(position, 'wgs84'),
    caughtAt: Math.min(params.time('fishTime') ?? now, now),
    content,
    pictures: shown,
    address: params.text('address')?.slice(0, longestAddress),
    length: measureIn(params, 'fishLength'),
    isLengthEstimated: params.says('fishLengthEs'),
    weight: measureIn(params, 'fishWeight'),
    isWeightEstimated: params.says('fishWeightEs'),
    depth: measureIn(params, 'waterDepth'),
    isReleased: params.whole('release') === 1,
    isRecognised: params.whole('recognised') !== 0,
    isShared: params.whole('shareFriends') === 1,
    isPlaceHidden: params.whole('addressOpen') !== 1,
  } satisfies NewCatch
}

/** A length or weight; missing when the angler has not measured it. */
function measureIn(params: Params, name: string): number | undefined {
  const value = params.number(name) ?? 0
  return value > 0 && value < 10_000 ? value : undefined
}
