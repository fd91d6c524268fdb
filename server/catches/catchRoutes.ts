import { convertCoordinates } from '../../src/common/coordinates'
import { refuse, type ServerParts, seconds } from '../api'
import { speciesOfId } from '../world/fish/fish'
import type { Catch } from './catch'
import { fishOf } from './catchAnswers'
import { conditionsOf } from './conditions'

export function catchRoutes({ api, catches, comments, users, anglers, pictures }: ServerParts) {
  pictures.draw('catch', name => {
    const [, id = '', number] = /^(\d{3})x(\d{1,5})$/.exec(name) ?? []
    return speciesOfId(id) && ['catch', id, Number(number)]
  })

  api.get('/v1/catch/getCatchDetail', ({ params, user }) => {
    const found = catches.find(params.whole('id'), user) ?? refuse('渔获不存在或已删除')
    const author = users.find(found.userId)!
    return {
      id: String(found.id),
      catchId: String(found.id),
      usersId: String(author.id),
      nickName: author.nickName,
      avatarUrl: author.avatarUrl,
      isAttention: anglers.isFollowed(author.id, user) ? 1 : 0,
      content: found.content,
      picList: found.pictures,
      createTime: seconds(found.createdAt),
      fishTime: seconds(found.caughtAt),
      praiseNum: found.praiseCount,
      isPraise: comments.hasPraised(found.id, user),
      commentNum: found.commentCount,
      release: found.isReleased ? 1 : 0,
      shareFriends: found.isShared ? 1 : 0,
      ...fishOf(found),
      ...placeOf(found),
      weather: conditionsOf(found),
    }
  })
}

function placeOf({ city, isPlaceHidden, place }: Catch) {
  const known = { addressOpen: isPlaceHidden ? 0 : 1, city, cityName: city }
  if (!place) return known
  const { lat, lng } = convertCoordinates(place.position, 'gcj02')
  return {
    ...known,
    ...{ lat, lon: lng, address: place.text, adCode: place.code, adName: place.district },
    provinceName: place.province,
    provinceCode: place.code && `${place.code.slice(0, 2)}0000`,
    cityCode: place.code && `${place.code.slice(0, 4)}00`,
    waterDepth: place.depth ?? null,
  }
}
