import { type PlaceKind, placeKind } from '../../../src/shared/placeKind'
import type { AboutPlace, Place } from '../../places/places'

/** Always the same for the same place and question, 0..1. */
function share(id: number, question: number): number {
  const x = Math.sin(id * 12.9898 + question * 78.233) * 43758.5453
  return x - Math.floor(x)
}

const pick = <T>(id: number, question: number, from: readonly T[]): T =>
  from[Math.floor(share(id, question) * from.length)]!

const { spot, bridge, qualityStation, levelStation } = placeKind
/** Nobody is there to take a call, or to put a house up. */
const unattended: readonly PlaceKind[] = [spot, bridge, qualityStation, levelStation]

/** All that is made up of a place of the sample world, under the names that its page's answer has. */
export const aboutPlace = ({ id, kind }: Omit<Place, 'about'>): AboutPlace => ({
  picList: Array.from(
    { length: 1 + Math.floor(share(id, 3) * 3) },
    (_, i) => `/files/place-${id}x${i + 1}.jpg`,
  ),
  ...(kind === placeKind.fishingGround
    ? aboutGround(id)
    : !unattended.includes(kind) && { tel: phoneOf(id) }),
  ...(kind === placeKind.market && {
    openTime: pick(id, 8, ['05:00-18:30', '05:30-19:00', '']),
    costPrice: pick(id, 9, ['停车5元/小时', '', '']),
  }),
})

/** Four digits that look random and are those of one business alone: the factor has no divisor in common with 10,000. */
const extensionOf = (id: number) => String((id * 7919) % 10_000).padStart(4, '0')

/** Numbers that no telephone has: the exchange 555 is not in use. Some places have none. */
const phoneOf = (id: number) => (share(id, 1) < 0.12 ? '' : `0592-555${extensionOf(id)}`)

const tags = ['环境好', '可夜钓', '有车位', '提供餐饮', '新手友好', '鱼情稳定', '有遮阳棚', '可租竿'] as const

/** What a fishing ground offers, costs and asks of its guests. */
export function aboutGround(id: number) {
  const phone = phoneOf(id)
  return {
    contactPhone: phone && share(id, 2) < 0.3 ? `${phone}；1380555${extensionOf(id)}` : phone,
    tagList: tags.filter((_, i) => share(id, 10 + i) < 0.45),
    rule: pick(id, 7, [
      '限钓一竿一钩，禁止使用锚钩；回鱼每斤8元，鲫鱼不回。',
      '正钓计重，挂钩鱼放回；禁止使用粉底料，违者清场。',
      '路亚专场，须使用无倒刺钩；钓获可带走两尾，其余放流。',
      '',
    ]),
    claimStatus: share(id, 5) < 0.5 ? 1 : 0,
    openTime: pick(id, 8, ['06:00-18:00', '06:30-22:00', '全天开放', '']),
    costPrice: pick(id, 9, ['100元/4小时', '150元/天', '80元/场', '200元/天，含午餐', '']),
    waterDepth: pick(id, 30, ['1.5-2.5米', '2-3米', '1.8米', '']),
  }
}
