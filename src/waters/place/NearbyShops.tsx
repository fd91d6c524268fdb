/*
 * Loads the shops around a position and lists a few of them as a card on another place's page. The
 * server is asked from `position`, whereas `place` serves to leave out the shop itself and to
 * measure from the user. Each row is given a full `MapPlace`, so a tap can open that shop's page.
 */
import { observer } from 'mobx-react-lite'
import type { Gcj02 } from '../../base/coordinates'
import { SoftCard } from '../../common/controls/cards'
import { dash } from '../../common/format'
import { LoadState } from '../../common/loading/LoadState'
import { usePageModel } from '../../common/PageLife'
import { NeighbourDistance } from '../NeighbourDistance'
import { type MapPlace, nearestToUser, neighbourOf } from '../place'
import { reviewChanges } from '../reviews/reviewChanges'
import { StarRating } from '../StarRating'
import { fetchNearShopPage } from './api'
import styles from './NearbyShops.module.css'
import { NeighbourRow } from './NeighbourRow'
import type { ListedPlace } from './placeDetail'

/**
 * The name for shops without one, and the source that their pages will report.
 */
const asNeighbour = { unnamed: '未命名渔具店', source: 'shop-nearby' }

/** Up to five other shops around; nothing when there are none or they cannot be asked for. */
export const NearbyShops = observer(({ place, position }: { place: MapPlace; position: Gcj02 }) => {
  // The list shows ratings, so it follows review changes and is renewed by them. Both the load and
  // this subscription are given the page's `life`.
  const shops = usePageModel(life => {
    const state = new LoadState(life, signal => fetchNearShopPage(position, signal))
    reviewChanges.follow(life, state.renew)
    return state
  })
  // While no value is there the list counts as empty, so neither waiting nor a failed first load
  // draws anything. The shop itself is removed before the cut to five; the other way round it
  // could use up one of the five rows.
  const others = (shops.value ?? []).filter(({ id }) => id !== place.id)
  if (others.length === 0) return null
  return (
    <SoftCard title="附近的渔具店">
      {nearestToUser(place, others.slice(0, 5)).map(shop => (
        <NeighbourRow
          key={shop.id}
          place={neighbourOf(place, shop, asNeighbour)}
          picture={shop.pic ? `${shop.pic}!p200` : (shop.cover ?? '')}
        >
          <span className={styles.rating}>
            <ShopStars rating={shop.rating} />
            <span className={styles.distance}>
              <NeighbourDistance {...shop} />
            </span>
          </span>
          <span className={styles.address}>{addressOf(shop)}</span>
        </NeighbourRow>
      ))}
    </SoftCard>
  )
})

/** With its city, unless the address begins with that itself. */
function addressOf({ address = dash, city = dash }: ListedPlace): string {
  // City 厦门市 with address 厦门市思明区 gives the address alone; with address 思明区 it gives "厦门市 | 思明区".
  // When both are missing, dash begins with dash and a single one is shown.
  return address.startsWith(city) ? address : `${city} | ${address}`
}

/**
 * Only a missing rating gives the text; 0 is shown as a rating. Stars are rounded down while the
 * number keeps one decimal, so 4.7 gives 4 stars beside "4.7".
 */
const ShopStars = ({ rating }: { rating?: number }) =>
  rating === undefined ? (
    '暂无评价'
  ) : (
    <>
      <StarRating rating={Math.floor(rating)} size={12} />
      {rating.toFixed(1)}
    </>
  )
