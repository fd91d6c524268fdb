import { convertCoordinates } from '../../src/base/coordinates'
import { readEditTimes } from '../../src/base/editTimes'
import { jsonText, record } from '../../src/base/readers'
import { fieldsIn, readKept } from '../../src/shared/catchFields'
import { catchLimits } from '../../src/shared/formLimits'
import type { User } from '../account/users'
import { refuse } from '../answers'
import type { Params } from '../params'
import { ownPictures } from '../pictures/ownPictures'
import { speciesOfId } from '../world/fish/fish'
import type { NewCatch } from './catches'

const { longest, photos: mostPhotos } = catchLimits
/** Letters: lists show an address in one line. */
const longestAddress = 100

const readEdits = jsonText(readEditTimes)

const readTold = record(fieldsIn('save'))

/** What the angler tells of a catch, from any page. Calls without `edits` don't say what he has changed. */
export type ToldCatch = ReturnType<typeof toldCatch>

export function toldCatch(
  params: Params,
  user: User,
  now: number,
  photos = ownPictures(params, 'fishList').slice(0, mostPhotos),
) {
  if (photos.length === 0) refuse('请先上传渔获图片')
  const species = speciesOfId(params.text('fishId')) ?? refuse('请选择鱼种')
  const position = params.position() ?? refuse('请选择位置')
  const told = { ...unsaid, ...readTold(params.all) }
  if (told.content.length > longest) refuse(`描述最多${longest}个字`)
  return {
    ...told,
    userId: user.id,
    speciesId: species.id,
    position: convertCoordinates(position, 'wgs84'),
    fishTime: Math.min(told.fishTime ?? now, now),
    photos,
    address: params.text('address')?.slice(0, longestAddress),
    edits: readEdits(params.text('edits')),
  } satisfies NewCatch
}

/** Where a call doesn't say who has named the fish, its photo has. */
const unsaid = { ...readKept({}), isFishGuessed: true, isShared: false }
