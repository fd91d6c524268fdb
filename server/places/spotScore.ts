import { scoreIn } from '../../src/shared/sky/judgement'
import type { ServerParts } from '../api'
import { lately } from '../catches/Selection'
import { nameOfSpecies } from '../waters/waterCounts'
import { dayIndex } from '../world/bite/biteIndex'
import { type BiteSituation, isSafeNow, presentHour } from '../world/bite/biteSituation'
import { isEntered, type Place } from './places'
import { shoreOf } from './shores'

/** Points that each factor can give. */
const most = 33

/** Says of any moment of a day whether it is still worth going there, and why. */
export function spotScore({ catches }: Pick<ServerParts, 'catches'>, spot: Place) {
  // A name proves nothing of a real shore.
  const shore = isEntered(spot) ? undefined : shoreOf(spot)
  const caught = catches.atPlace(spot.id)
  const count = caught.count(lately)
  // The first catches count most; beyond a few dozen, more change nothing.
  const historyScore = Math.round(most * (1 - Math.exp(-count / 8)))
  const [favourite] = caught.perSpecies(lately)
  const reasons = [
    ...(shore ? [shore.says] : []),
    favourite
      ? `近${lately}天上鱼${count}尾，${nameOfSpecies(favourite.speciesId)}最多`
      : `近${lately}天没有渔获记录`,
  ]
  return (bite: BiteSituation) => {
    const ahead = bite.hours.filter(({ hour }) => hour >= presentHour(bite))
    const weatherScore = Math.round((dayIndex(ahead) / 100) * most)
    const isSafe = isSafeNow(bite)
    // Where nobody knows the shore, the day counts twice: a new club has no catches either.
    const score = weatherScore + (shore?.points ?? weatherScore) + historyScore
    return {
      isSafe,
      score: scoreIn(isSafe, score),
      // In a thunderstorm nothing speaks for the spot.
      ...(isSafe && { weatherScore, terrainScore: shore?.points, historyScore }),
      reasons,
    }
  }
}
