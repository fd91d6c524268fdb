/*
 * Builds what the server's answers say of a catch. Routes look the catch up first, for the one who
 * asks, and then hand it to the builders here, which turn its fish, its place and its author into
 * answer fields. The builders don't ask who may see the place: they write whatever place the catch
 * still carries, because hiding is done when it is read from the database.
 */
import { collectionLevel } from '../../src/shared/collectionLevel'
import { serverCode } from '../../src/shared/serverCode'
import type { User } from '../account/users'
import { latLon, refuse, seconds } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { catchableSpecies, speciesOfId } from '../world/fish/fish'
import { speciesPicturePath } from '../world/fish/pictures/fishPicture'
import type { Catch, CatchPlace } from './catch'

/** That of his collection book, on every page. */
export function anglerLevel({ catches }: Pick<ServerParts, 'catches'>, id: number): number {
  const caught = new Set(
    catches
      .ownOf({ id })
      .perSpecies()
      .map(({ speciesId }) => speciesId),
  )
  // Counted from the catchable species, not from the set, so that a caught species outside that
  // list can't push the number above the total on the next line.
  const collected = catchableSpecies.filter(species => caught.has(species.id)).length
  return collectionLevel(collected, catchableSpecies.length)
}

/** The catch that a call names. What is not shared seems not to exist. */
export const catchIn = ({ catches }: ServerParts, params: Params, name: string, viewer?: User): Catch =>
  catches.find(params.whole(name), viewer) ?? refuse('渔获不存在或已删除', serverCode.gone)

/**
 * A species that isn't known still gives an answer, without name or picture. Missing measures
 * become null because JSON would drop an undefined field.
 */
export function fishOf({ speciesId, fishLength, fishLengthEs, fishWeight, fishWeightEs }: Catch) {
  const species = speciesOfId(speciesId)
  return {
    fishId: speciesId,
    fishName: species?.name ?? '',
    protectedAnimal: species?.protection ? '是' : '否',
    fishImage: species ? speciesPicturePath(species) : '',
    fishLength: fishLength ?? null,
    fishLengthEs,
    fishWeight: fishWeight ?? null,
    fishWeightEs,
  }
}

/**
 * The wider codes are cut from the district's: 350203 gives province 350000 and city 350200. A
 * missing code stays missing.
 */
export function placeFields({ position, text, code, district, province }: CatchPlace) {
  return {
    ...latLon(position),
    address: text,
    adCode: code,
    adName: district,
    provinceName: province,
    provinceCode: code && `${code.slice(0, 2)}0000`,
    cityCode: code && `${code.slice(0, 4)}00`,
  }
}

/** A catch as all lists show it, whether of a water, a spot, a species or a report. */
export function catchSummary(parts: ServerParts, caught: Catch, viewer?: User) {
  // The author must exist: when a user is removed, `Catches` deletes his catches with him.
  const author = parts.users.find(caught.userId)!
  return {
    id: String(caught.id),
    ...fishOf(caught),
    fishNum: 1,
    fishPic: caught.photos[0] ?? '',
    content: caught.content,
    address: caught.place?.text ?? caught.city,
    addressOpen: caught.showLocation && caught.isPublic ? 1 : 0,
    fishTime: seconds(caught.fishTime),
    createTime: seconds(caught.createdAt),
    usersId: String(author.id),
    nickName: author.nickName,
    avatarUrl: author.avatarUrl,
    usersLeve: anglerLevel(parts, author.id),
    userCityName: author.city,
    praiseNum: caught.praiseCount,
    commentNum: caught.commentCount,
    praise: parts.comments.hasPraised(caught.id, viewer),
  }
}
