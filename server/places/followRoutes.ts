/*
 * Lets a signed-in user follow or unfollow places and lists what he follows. Both routes look ids
 * up among the findable places and the closed ones, so a follow outlives the closing of its place.
 * `Follows` stores bare ids; names, addresses and positions are put together anew for each answer.
 */
import { yesNo } from '../../src/base/readers'
import { latLon, refuse, seconds, withMessage } from '../answers'
import type { ServerParts } from '../api'
import { findWater, placeOn } from '../waters/waterBody'
import { addressOf } from '../world/geography/addresses'
import { wholeWaterId } from '../world/geography/waterAt'
import { asFindable, findablesWith } from '../world/places/findables'
import { closedForGood } from './placeAnswers'

/** The places of every kind that people follow. */
export function followRoutes({ api, places, follows }: ServerParts) {
  api.get('/v1/water/setWaterFollowed', { signedIn: true }, ({ params, user, now }) => {
    const known = new Set([...findablesWith(places), ...places.closed()].map(({ id }) => String(id)))
    // The id of a part of a water becomes that of the whole, so one water is followed once. Where
    // `wholeWaterId` gives nothing, the id stays as sent, and unknown ones drop out.
    const ids = (params.text('ids') ?? '')
      .split(',')
      .map(id => String(wholeWaterId(Number(id)) || id))
      .filter(id => known.has(id))
    if (ids.length === 0) refuse('地点不存在')
    const wanted = yesNo(params.all.wanted)
    const followed = ids.map(id => follows.toggle(user, id, now, wanted))
    // For several ids, one that is now followed is enough for this answer.
    return withMessage(followed.includes(true) ? '已收藏' : '取消收藏')
  })

  // The app asks with two slashes.
  api.get('/v1/water//waterFollowedList', { signedIn: true }, ({ params, user }) => {
    const closed = places.closed().map(place => ({ ...asFindable(place), address: closedForGood }))
    // Closed places come last: in a Map the later entry wins, and with it the address that says
    // so.
    const known = new Map([...findablesWith(places), ...closed].map(place => [place.id, place]))
    return follows.of(user).flatMap(({ placeId, createdAt }) => {
      const place = known.get(placeId)
      if (!place) return []
      const { id, name, type, typeName } = place
      const water = findWater(Number(id))
      const position = water ? placeOn(water, params.position()) : place.position
      return [
        {
          id,
          name,
          type,
          typeName,
          description: water ? addressOf({ name, position }) : place.address,
          icon: '',
          free: 1,
          ...latLon(position),
          createTime: seconds(createdAt),
        },
      ]
    })
  })
}
