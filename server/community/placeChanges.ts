/*
 * Turns an accepted correction into the edits that follow from it for one place, each with the
 * texts to compare and the decision that would carry it out. The chosen option picks a builder
 * from a table, and the builder combines the user's words with what the place says now. A last
 * filter drops edits that are empty or change nothing, so a builder may return such entries
 * freely. An option outside the table gives an empty list. Nothing is saved here.
 */
import { convertCoordinates, gcj02 } from '../../src/base/coordinates'
import { map } from '../../src/base/readers'
import { ellipsoidDistanceMeters } from '../../src/shared/distance'
import { placeKind } from '../../src/shared/placeKind'
import { positionText } from '../../src/shared/positionText'
import type { Place, PlaceDecision } from '../places/places'
import type { CorrectionFields } from './correction'

/** What the page of a place will say in place of something else. */
interface PlaceChange {
  name: string
  before: string
  after: string
  decision: PlaceDecision
}

const mostPictures = 9

/** What a correction changes by itself once it is accepted. The rest is in the user's own words, and needs a reader. */
export function placeChanges(
  place: Place,
  { options, attach, attach1 }: CorrectionFields,
  pictures: readonly string[],
): PlaceChange[] {
  const { name, address, about, kind } = place
  const isGround = kind === placeKind.fishingGround
  const fact = (title: string, key: string, after: string) => ({
    name: title,
    before: String(about[key] ?? ''),
    after,
    decision: { about: { [key]: after } },
  })
  const changes = new Map<string, () => PlaceChange[]>(
    Object.entries({
      基础信息: () => [
        { name: '名称', before: name, after: attach, decision: { name: attach } },
        { name: '地址', before: address, after: attach1, decision: { address: attach1 } },
      ],
      位置标注: () => move(place, attach),
      联系方式: () => [fact('电话', isGround ? 'contactPhone' : 'tel', attach)],
      时间收费: () => [fact('营业时间', 'openTime', attach), fact('收费标准', 'costPrice', attach1)],
      更新照片: () => {
        // New pictures come first and repeats fall out, so the cut hits the old ones: 2 new and 8
        // other old ones make 10, and the last old one goes.
        const picList = [...new Set([...pictures, ...(about.picList ?? [])])].slice(0, mostPictures)
        const after = pictures.length > 0 ? `加上这${pictures.length}张` : ''
        return [{ name: '照片', before: '', after, decision: { about: { picList } } }]
      },
      已关闭() {
        // Any other text lands in the opening hours: "冬季" gives "暂停营业（冬季）".
        if (attach === '永久关闭')
          return [{ name: '地图', before: '显示', after: '不再显示', decision: { isGone: true } }]
        // The page of a shop tells no hours.
        return attach && kind !== placeKind.shop
          ? [fact('营业时间', 'openTime', `暂停营业（${attach}）`)]
          : []
      },
      认领钓场: () => [
        { name: '认领', before: '', after: '已认领', decision: { about: { claimStatus: 1 } } },
      ],
    }),
  )
  // A Map answers only to the keys above; a plain object would also find inherited names such as
  // "constructor".
  return (changes.get(options)?.() ?? []).filter(({ before, after }) => after && after !== before)
}

function move({ position }: Place, told: string): PlaceChange[] {
  const to = readPosition(told)
  if (!to) return []
  // Less than half a metre rounds to 0, which leaves `after` empty, and the filter in
  // `placeChanges` drops the move.
  const metres = Math.round(ellipsoidDistanceMeters(position, to))
  return [
    { name: '位置', before: '', after: metres > 0 ? `移动${metres}米` : '', decision: { position: to } },
  ]
}

/** In GCJ-02, as all positions that travel. */
const readPosition = map(positionText(gcj02), position => convertCoordinates(position, 'wgs84'))
