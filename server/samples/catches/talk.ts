import { hourMs } from '../../../src/base/chinaTime'
import type { Catch } from '../../catches/catch'
import type { NewComment } from '../../catches/comments'
import { Dice } from '../../world/dice'
import { speciesOfId } from '../../world/fish/fish'
import { isBig } from '../../world/fish/sizes'
import { skyAt } from '../../world/sky/sky'
import { anglers } from '../anglers'
import { baitOf } from './catchWords'

/** Nobody speaks of a catch later than this. */
export const longestTalk = 20 * hourMs

type Said = Omit<NewComment, 'catchId' | 'parentId'> & { createdAt: number; answer?: Said }

/** Who likes a catch of the sample world and what they say about it, always the same for the same one. */
export function talkAbout(caught: Catch): { praises: { userId: number; time: number }[]; comments: Said[] } {
  const dice = new Dice(caught.id, caught.userId)
  const big = isBig(caught.speciesId, caught.weight)
  const others = anglers.filter(({ id }) => id !== caught.userId)
  const time = () => caught.createdAt + longestTalk * dice.throw() ** 2
  const praises = others.flatMap(({ id }) =>
    dice.happens(big ? 0.5 : 0.08) ? [{ userId: id, time: time() }] : [],
  )
  const comments = dice.happens(big ? 0.8 : 0.14)
    ? Array.from({ length: dice.whole(1, big ? 3 : 2) }, () =>
        remark(dice, caught, big, dice.pick(others).id, time() / 2 + caught.createdAt / 2),
      )
    : []
  return { praises, comments }
}

function remark(dice: Dice, caught: Catch, big: boolean, userId: number, createdAt: number): Said {
  const species = speciesOfId(caught.speciesId)!
  const answer = (content: string): Said => ({
    userId: caught.userId,
    remindUserId: userId,
    content,
    createdAt: createdAt + dice.between(0.1, 3) * hourMs,
  })
  const questions: [string, string][] = [
    ['请问用的什么饵？', `${baitOf(species, waterOf(caught))}，新鲜的最好。`],
    ['几点开始有口的？', '太阳低的时候口最密。'],
    caught.isPlaceHidden ? ['求位置！', '这个先保密，哈哈。'] : ['好停车吗？', '早点去就有位置。'],
  ]
  const remarks = big
    ? ['这条太大了，恭喜！', `这么大的${species.name}，第一次见。`, '巨物！线组扛得住吗？', '羡慕哭了。']
    : ['不错不错。', `${species.name}最近口是好。`, '我昨天空军了……', '周末约一个？', '这个季节的最肥。']
  if (dice.happens(0.6)) return { userId, content: dice.pick(remarks), createdAt }
  const [content, reply] = dice.pick(questions)
  return { userId, content, createdAt, answer: answer(reply) }
}

/** Of a hidden place nothing is known here, so its season has to do. */
const waterOf = ({ place, caughtAt }: Catch) =>
  skyAt(place?.position ?? { lat: 24.5, lng: 118.1 }, new Date(caughtAt)).waterTemperature
