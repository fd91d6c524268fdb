import { hourOf } from '../../src/base/chinaTime'
import { placeKind } from '../../src/common/placeKind'
import type { ServerParts } from '../api'
import { lately } from '../catches/Selection'
import { nameOfSpecies } from '../waters/waterCounts'
import { type BiteHour, dayIndex, isDangerousNow, scoreIn } from '../world/bite/biteIndex'
import type { Place } from './places'

/** Points that each factor can give. */
const most = 33

/** What a spot's name tells of its shore. */
const shores: [sign: RegExp, points: number, says: string][] = [
  [/礁|崖|角$/, 30, '礁石多，容易藏鱼'],
  [/口$/, 29, '水流交汇，鱼常路过'],
  [/桥/, 28, '桥墩挡流，鱼爱停留'],
  [/堤|坝|闸|码头/, 25, '堤脚水深，鱼贴边走'],
  [/湾|池|水库/, 22, '水流平缓，适合守钓'],
]
const plainShore = [/^/, 18, '岸线平直，要多走几步找鱼'] as const

/** The sign nearest the name's end holds: 竹坝农场湾 is a 湾. */
function shoreOf(name: string) {
  for (let start = name.length - 1; start >= 0; start--) {
    const shore = shores.find(([sign]) => sign.test(name.slice(start)))
    if (shore) return shore
  }
  return plainShore
}

/** Whether it is still worth going there today, and why. */
export function spotScore(
  { catches }: Pick<ServerParts, 'catches'>,
  spot: Place,
  hours: readonly BiteHour[],
  now: Date,
) {
  const name = spot.kind === placeKind.bridge ? '桥' : spot.name
  const [, terrainScore, shore] = shoreOf(name)
  const caught = catches.atPlace(spot.id)
  const count = caught.count(lately)
  const ahead = hours.filter(({ hour }) => hour >= Math.floor(hourOf(now)))
  const weatherScore = Math.round((dayIndex(ahead) / 100) * most)
  // The first catches count most; beyond a few dozen, more change nothing.
  const historyScore = Math.round(most * (1 - Math.exp(-count / 8)))
  const [favourite] = caught.perSpecies(lately)
  const isDangerous = isDangerousNow(spot.position, now)
  return {
    isDangerous,
    score: scoreIn(isDangerous, weatherScore + terrainScore + historyScore),
    // In a thunderstorm nothing speaks for the spot.
    ...(!isDangerous && { weatherScore, terrainScore, historyScore }),
    reasons: [
      weatherScore >= 20
        ? '天气帮忙，鱼口好'
        : weatherScore >= 13
          ? '天气平平，鱼口一般'
          : '鱼口偏轻，要多守一会儿',
      shore,
      favourite
        ? `近${lately}天上鱼${count}尾，${nameOfSpecies(favourite.speciesId)}最多`
        : `近${lately}天没有渔获记录`,
    ],
  }
}
