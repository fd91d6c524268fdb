/*
 * Sums up a shop in two cards: its facts, with a dash for what is unknown, and the number of its
 * pictures and reviews.
 */
import { Images, Store } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { dash, formatNumberOrDash } from '../../common/format'
import { Chips, Rows } from './factRows'
import type { PlaceDetail } from './placeDetail'

/** A tackle shop in a few rows. */
export function ShopFacts({ detail }: { detail: PlaceDetail }) {
  const { rating, reviews = dash, distance, phone = dash, address = dash, tag, addressInfo } = detail
  // Missing address info gives three empty lists, so the chips read 0 rather than vanish. Chips
  // uses its texts as keys; the words before the numbers keep them distinct, even with 3 shop
  // pictures and 3 review pictures.
  const { picList = [], commentImgList = [], commentList = [] } = addressInfo ?? {}
  return (
    <>
      <SoftCard icon={Store} title="店铺信息">
        <Rows
          rows={[
            ['评分', formatNumberOrDash(rating, 1)],
            ['评价数', reviews],
            ['距离', <Distance key="distance" metres={distance} />],
            ['电话', phone],
            ['地址', address],
          ]}
        />
      </SoftCard>
      <SoftCard icon={Images} title="图文数据">
        <Chips
          texts={[
            `店铺图 ${picList.length}`,
            `评论图 ${commentImgList.length}`,
            `评论 ${commentList.length}`,
            ...(tag ? [`标签 ${tag}`] : []),
          ]}
        />
      </SoftCard>
    </>
  )
}
