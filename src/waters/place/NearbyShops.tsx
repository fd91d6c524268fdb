import { observer } from 'mobx-react-lite'
import type { Gcj02 } from '../../base/coordinates'
import { number, text } from '../../base/values'
import { SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { dash } from '../../common/format'
import { LoadState } from '../../common/loading/LoadState'
import { usePageModel } from '../../common/PageLife'
import { fetchNearShopPage } from '../api'
import type { MapPlace } from '../place'
import { reviewChanges } from '../reviews/reviewChanges'
import { StarRating } from '../StarRating'
import styles from './NearbyShops.module.css'
import { NeighbourRow } from './NeighbourRow'
import { neighboursOf } from './placeRecords'

/** Up to five other shops around; nothing when there are none or they cannot be asked for. */
export const NearbyShops = observer(({ place, position }: { place: MapPlace; position: Gcj02 }) => {
  const shops = usePageModel(life => {
    const state = new LoadState(life, async signal =>
      neighboursOf(place, await fetchNearShopPage(position, signal), '未命名渔具店'),
    )
    reviewChanges.follow(life, state.refresh)
    return state
  })
  if (!shops.value?.length) return null
  return (
    <SoftCard title="附近的渔具店">
      {shops.value.slice(0, 5).map(shop => (
        <NeighbourRow key={shop.id} place={shop} picture={thumbnailOf(shop)}>
          <span className={styles.rating}>
            <ShopStars rating={number(shop.properties.rating)} />
            <span className={styles.distance}>
              <Distance km={shop.properties.distance} />
            </span>
          </span>
          <span className={styles.address}>{addressOf(shop)}</span>
        </NeighbourRow>
      ))}
    </SoftCard>
  )
})

/** With its city, unless the address begins with that itself. */
function addressOf({ address = dash, properties }: MapPlace): string {
  const city = text(properties.cityname) ?? dash
  return address.startsWith(city) ? address : `${city} | ${address}`
}

const ShopStars = ({ rating }: { rating?: number }) =>
  rating === undefined ? (
    '暂无评价'
  ) : (
    <>
      <StarRating rating={Math.floor(rating)} size={12} />
      {rating.toFixed(1)}
    </>
  )

const thumbnailOf = ({ properties: { pic, cover } }: MapPlace) =>
  text(pic) ? `${text(pic)}!p200` : (text(cover) ?? '')
