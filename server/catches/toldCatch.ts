import { convertCoordinates } from '../../src/base/coordinates'
import { notAfter, readEditTimes } from '../../src/base/editTimes'
import { jsonText } from '../../src/base/readers'
import { catchLimits } from '../../src/shared/formLimits'
import type { User } from '../account/users'
import { refuse } from '../answers'
import type { Params } from '../params'
import { ownPictures } from '../pictures/ownPictures'
import { speciesOfId } from '../world/fish/fish'
import type { NewCatch } from './catches'

const { longest, photos: mostPictures } = catchLimits
/** Letters: lists show an address in one line. */
const longestAddress = 100

const readEdits = jsonText(readEditTimes)

/** What the angler tells of a catch, from any page. Older phones don't say what he has changed. */
export type ToldCatch = ReturnType<typeof toldCatch>

export function toldCatch(
  params: Params,
  user: User,
  now: number,
  pictures = ownPictures(params, 'fishList').slice(0, mostPictures),
) {
  if (pictures.length === 0) refuse('请先上传渔获图片')
  const species = speciesOfId(params.text('fishId')) ?? refuse('请选择鱼种')
  const position = params.position() ?? refuse('请选择位置')
  const content = params.text('content') ?? ''
  if (content.length > longest) refuse(`描述最多${longest}个字`)
  const edits = readEdits(params.text('edits'))
  return {
    userId: user.id,
    speciesId: species.id,
    position: convertCoordinates(position, 'wgs84'),
    caughtAt: Math.min(params.time('fishTime') ?? now, now),
    content,
    pictures,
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
    edits: edits && notAfter(now, edits),
  } satisfies NewCatch
}

/** A length or weight; missing when the angler has not measured it. */
function measureIn(params: Params, name: string): number | undefined {
  const value = params.number(name) ?? 0
  return value > 0 && value < 10_000 ? value : undefined
}
