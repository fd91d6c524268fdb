/*
 * Draws the likes and comments that the other anglers give one catch. A single Dice is handed from
 * step to step, so the order of the calls is part of the result: a draw added or moved changes
 * what follows it. Remarks and question pairs are shuffled into lists first, then popped as each
 * comment is made. Nothing is stored here; the caller gets user ids, texts and times.
 */
import { hourMs } from '../../../src/base/chinaTime'
import type { Catch } from '../../catches/catch'
import type { NewComment } from '../../catches/comments'
import { Dice } from '../../world/dice'
import { speciesOfId } from '../../world/fish/fish'
import { isBig } from '../../world/fish/sizes'
import { skyAt } from '../../world/sky/sampleSky'
import { anglers } from '../anglers'
import { baitOf } from './catchWords'

/** Nobody speaks of a catch later than this. */
export const longestTalk = 20 * hourMs

/**
 * Leaves out both ids because an answer hangs inside its question instead of pointing to it.
 */
type Said = Omit<NewComment, 'catchId' | 'parentId'> & { createdAt: number; answer?: Said }

/** Who likes a catch of the sample world and what they say about it, always the same for the same one. */
export function talkAbout(caught: Catch): { praises: { userId: number; time: number }[]; comments: Said[] } {
  const dice = new Dice(caught.id, caught.userId)
  const big = isBig(caught.speciesId, caught.fishWeight)
  const others = anglers.filter(({ id }) => id !== caught.userId)
  // Squaring crowds the times towards the catch: a throw of 0.5 gives 20 × 0.25 = 5 hours after
  // it, not 10.
  const time = () => caught.createdAt + longestTalk * dice.throw() ** 2
  // Each of the others decides for himself, and a time is drawn just for those who like it, so
  // every like shifts the later draws.
  const praises = others.flatMap(({ id }) =>
    dice.happens(big ? 0.5 : 0.08) ? [{ userId: id, time: time() }] : [],
  )
  const remarks = remarksOn(dice, caught, big)
  const questions = questionsAbout(dice, caught)
  // Popped below, one for each comment, so nobody comments twice on the same catch.
  const speakers = dice.shuffled(others)
  const comments = dice.happens(big ? 0.8 : 0.14)
    ? Array.from({ length: dice.whole(1, big ? 3 : 2) }, (): Said => {
        const userId = speakers.pop()!.id
        // Halfway between the catch and a drawn time, so within 10 hours of it. With up to 3 more
        // for the answer, the talk ends by hour 13, inside longestTalk.
        const createdAt = time() / 2 + caught.createdAt / 2
        // Nobody says what another one has said.
        if (dice.happens(0.6)) return { userId, content: remarks.pop()!, createdAt }
        // The list holds ten pairs and at most three comments are made, so it can't run dry; the
        // remarks, twelve or fifteen, can't either.
        const [content, answer] = questions.pop()!
        const answeredAt = createdAt + dice.between(0.1, 3) * hourMs
        return {
          userId,
          content,
          createdAt,
          answer: { userId: caught.userId, remindUserId: userId, content: answer, createdAt: answeredAt },
        }
      })
    : []
  return { praises, comments }
}

function remarksOn(dice: Dice, { speciesId }: Catch, big: boolean): string[] {
  const { name } = speciesOfId(speciesId)!
  return dice.shuffled(
    big
      ? [
          '这条太大了，恭喜！',
          `这么大的${name}，第一次见。`,
          '巨物！线组扛得住吗？',
          '羡慕哭了。',
          '这手感，能吹一年。',
          '看得我手心都出汗了。',
          `我钓了十年${name}，没见过这个尺寸。`,
          '抄网够大吗？我上次就是抄鱼的时候跑的。',
          '厉害厉害，今晚请客！',
          '把图存了，当屏保。',
          '难怪昨天群里那么热闹。',
          '同一片水，我怎么只有小的……',
        ]
      : [
          '不错不错。',
          `${name}最近口是好。`,
          '我昨天空军了……',
          '周末约一个？',
          '这个季节的最肥。',
          '有鱼就是好日子。',
          '看得我也想去了。',
          `${name}清蒸一绝。`,
          '比我强，我连口都没有。',
          '这天气还出门，佩服。',
          '拍得真清楚，鱼也漂亮。',
          '下次叫上我！',
          '稳，从来没见你空过。',
          '沾沾喜气，明天我也去。',
          '羡慕有时间钓鱼的人。',
        ],
  )
}

/** Each with its answer. */
function questionsAbout(dice: Dice, caught: Catch): [string, string][] {
  // Worked out once, so both answers about bait name the same one.
  const bait = baitOf(speciesOfId(caught.speciesId)!, waterOf(caught))
  return dice.shuffled<[string, string]>([
    ['请问用的什么饵？', `${bait}，别的没怎么试。`],
    ['求饵料！', `就是${bait}，没有秘方。`],
    ['几点开始有口的？', '太阳低的时候口最密。'],
    ['守了多久？', '前面两个小时没动静，差点就收竿了。'],
    ['小杂鱼多吗？', '多，饵要带够。'],
    ['新手能钓到吗？', '能，有耐心就行。'],
    ['人多不多？', '平时还好，周末要早点。'],
    ['最近口怎么样？', '时好时坏，看天气。'],
    ...(!caught.showLocation
      ? ([
          ['求位置！', '这个先保密，哈哈。'],
          ['在哪片水啊？', '答应了朋友不说，见谅。'],
        ] as [string, string][])
      : ([
          ['好停车吗？', '早点去就有位置。'],
          ['晚上能去吗？', '我都是白天去，晚上最好有伴。'],
        ] as [string, string][])),
  ])
}

/** Of a hidden place nothing is known here, so its season has to do. */
const waterOf = ({ place, fishTime }: Catch) =>
  skyAt(place?.position ?? { lat: 24.5, lng: 118.1 }, new Date(fishTime)).waterTemperature
