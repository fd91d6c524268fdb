import { hourOf } from '../../../src/base/chinaTime'
import { skyShortName, windDirectionName, windGradeOf } from '../../../src/shared/sky/words'
import { inWater } from '../../world/bite/biteAdvice'
import type { Dice } from '../../world/dice'
import { usualLength } from '../../world/fish/sizes'
import type { Species } from '../../world/fish/species'
import type { SkyHour } from '../../world/sky/Sky'

interface Telling {
  dice: Dice
  species: Species
  length: number
  isReleased: boolean
  /** Among the outing's catches, from 0. */
  number: number
  sky: SkyHour
  /** Missing when the angler keeps it to himself: then the weather, which would give it away, stays out as well. */
  place?: string
}

/** What the angler writes below his photo: most about the first fish, little or nothing about the others. */
export function wordsFor(telling: Telling): string {
  const { dice, number, place } = telling
  if (number > 0) return isTrophy(telling) || dice.happens(0.55) ? `${next(telling)}${fate(telling)}` : ''
  const beginning = place
    ? arrival(telling, place)
    : dice.pick(['老地方，位置就不说了。', '私藏钓点，见谅。', ''])
  return `${beginning}${bite(telling)}${fate(telling)}`
}

function arrival({ dice, sky }: Telling, place: string): string {
  const hour = Math.floor(hourOf(sky.time))
  const when =
    hour < 7
      ? '天刚亮就到了'
      : hour < 11
        ? '上午到的'
        : hour < 16
          ? '下午去了'
          : hour < 19
            ? '下班直奔'
            : '晚上去了'
  const weather = `${skyShortName(sky.skycon)}，${windDirectionName(sky.windDirection)}${windGradeOf(sky.windSpeed)}级`
  return dice.pick([`${when}${place}，${weather}。`, `${weather}，${when}${place}。`, `${when}${place}。`])
}

function bite({ dice, species, length, sky, place }: Telling): string {
  const bait = baitOf(species, sky.waterTemperature)
  const { name } = species
  return dice.pick([
    `${bait}口最好，${name}${length}厘米。`,
    `换了几种饵，还是${bait}管用。`,
    `${name}今天只认${bait}。`,
    `用${bait}，守了一个多小时才有口。`,
    `第一口就是${name}，量了一下${length}厘米。`,
    place ? `水温${Math.round(sky.waterTemperature)}度，${name}开口不错。` : `${name}开口不错。`,
  ])
}

const next = ({ dice, species, length }: Telling) =>
  dice.pick([
    `又一条，${length}厘米。`,
    `${species.name}，${length}厘米。`,
    '收竿前的最后一条。',
    '换个位置又有口了。',
  ])

const isTrophy = ({ species, length }: Telling) => length > 1.35 * usualLength(species.id)!

/** What became of it. */
function fate(telling: Telling): string {
  const { dice, species, length, isReleased } = telling
  if (isReleased) return length < usualLength(species.id)! ? '还小，放了。' : '拍完照就放流了。'
  if (isTrophy(telling))
    return dice.pick(['今年最大的一条！', '遛了好一阵才上来，手都酸了。', '差点断线，运气好。'])
  return dice.pick(['', '', '晚上加菜。', '够一盘了。', '下次再来。'])
}

/** The first that the advice names for the season. */
export function baitOf(species: Species, water: number): string {
  const { float, lure, sea } = species
  const baits = sea?.bait ?? inWater(species, water, (float ?? lure)!.bait)
  return baits.split(/[，、]/)[0]!
}
