/*
 * Shows a market as a full page: it creates the model, and `PlacePage` calls the inner function
 * with the detail to draw. Texts that the model settles, such as name and address, are read from
 * it, while opening hours, price, pictures and the other markets come from the detail. The
 * neighbours are reordered for the user and turned back into `MapPlace` objects, so a tap on one
 * leads to a page of the same kind.
 */
import { observer } from 'mobx-react-lite'
import { CardColumn, PillTag, SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { Photo } from '../../common/controls/PhotoTile'
import { absoluteImageUrl } from '../../common/imageUrl'
import { usePageModel } from '../../common/PageLife'
import { openImageViewer } from '../../media/pages'
import { NeighbourDistance } from '../NeighbourDistance'
import { PlacePage } from '../PlacePage'
import { type MapPlace, nearestToUser, neighbourOf, placePageTitle } from '../place'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { fetchWetMarketDetail } from './api'
import styles from './MarketPage.module.css'
import { NeighbourRow } from './NeighbourRow'
import type { PlaceDetail } from './placeDetail'
import { shopOrMarketModel } from './shopOrMarketModel'

/**
 * The name for markets without one, and the source that their own pages will report. It is handed
 * to `neighbourOf` for each row.
 */
const asNeighbour = { unnamed: '未知菜市场', source: 'wet-market-nearby' }

/** A wet market, what users say about it, and the others nearby. */
export const MarketPage = observer(({ place }: { place: MapPlace }) => {
  // The fetch function is what makes this the market's model. The same object goes to the page
  // frame, which refreshes it, and to the reviews panel.
  const market = usePageModel(shopOrMarketModel(place, fetchWetMarketDetail))
  return (
    <PlacePage place={market} title={placePageTitle(place.placeType)} onRefresh={market.loads.refresh}>
      {detail => {
        // The market itself is dropped in case the server lists it among its neighbours. The rest
        // are sorted by distance from the user, or keep the server's order while his position is
        // unknown.
        const others = nearestToUser(
          place,
          detail.markets.filter(other => other.id !== place.id),
        )
        // In the rows below, `neighbourOf` gives a market without a position that of this page's
        // place, and copies its kind and the user's position. A row's picture is its `pic`, else
        // the first of its list, else an empty text; `||` is used so that an empty address also
        // moves on to the list.
        return (
          <CardColumn>
            <SoftCard>
              <h2 className={styles.name}>
                {market.name}
                <PillTag>菜市场</PillTag>
              </h2>
              <div className={styles.about}>
                <Cover detail={detail} />
                <div>
                  <p className={styles.distance}>
                    距离 <Distance metres={detail.distance} />
                  </p>
                  <p className={styles.address}>{market.address}</p>
                  {detail.openTime && <p className={styles.address}>营业时间 {detail.openTime}</p>}
                  {detail.costPrice && <p className={styles.address}>收费标准 {detail.costPrice}</p>}
                </div>
              </div>
            </SoftCard>
            <ReviewsPanel place={market} most={3} />
            {others.length > 0 && (
              <SoftCard title="附近更多菜市场">
                {others.map(other => (
                  <NeighbourRow
                    key={other.id}
                    place={neighbourOf(place, other, asNeighbour)}
                    picture={absoluteImageUrl(other.pic) || (other.picList[0] ?? '')}
                  >
                    <span className={styles.line}>
                      <span>{other.address}</span>
                      <span>
                        <NeighbourDistance {...other} />
                      </span>
                    </span>
                  </NeighbourRow>
                ))}
              </SoftCard>
            )}
          </CardColumn>
        )
      }}
    </PlacePage>
  )
})

/** A tap shows all pictures. */
function Cover({ detail: { pic, picList } }: { detail: PlaceDetail }) {
  // The list wins and `pic` only stands in when it is empty: a list of a and b with `pic` c shows
  // a as the cover and opens a and b. The two are not merged.
  const pictures = picList.length > 0 ? picList : pic ? [pic] : []
  // Covers both an empty array and an empty first address; either way there is no button.
  if (!pictures[0]) return null
  return (
    <button
      type="button"
      className={styles.cover}
      aria-label="查看图片"
      onClick={() => openImageViewer(pictures)}
    >
      <Photo address={pictures[0]} />
    </button>
  )
}
