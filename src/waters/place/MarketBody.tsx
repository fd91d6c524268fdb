/*
 * Draws the body for a market from a detail that is already loaded, with the page around it left
 * to the caller. Name and address are read from the model, which prefers the server's answer to
 * what the place was opened with; cover, distance and neighbours come from the detail. Reviews
 * appear only when the model has created a model for them. A tap on a neighbour's row opens that
 * place's own page.
 */
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { Photo } from '../../common/controls/PhotoTile'
import { openImageViewer } from '../../media/pages'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import styles from './MarketBody.module.css'
import { NeighbourRow } from './NeighbourRow'
import type { PlaceDetailModel } from './PlaceDetailModel'
import type { PlaceDetail } from './placeDetail'
import { coverOf, neighboursOf } from './placeRecords'

/** A wet market, what users say about it, and the others nearby. */
export const MarketBody = observer(({ model, detail }: { model: PlaceDetailModel; detail: PlaceDetail }) => {
  // The same helper picks the picture of this market and of each neighbour. Without a cover the
  // button is left out, so the viewer is never opened on an empty address.
  const cover = coverOf(detail)
  // The text is the name for markets that come without one. The rows keep the order this returns;
  // nothing is sorted here. Each neighbour also carries its own record in `properties`, from which
  // the row takes picture and distance, the latter passed as kilometres like this market's own.
  const neighbours = neighboursOf(model.place, detail.nearbyWetMarketList, '未知菜市场')
  return (
    <>
      <SoftCard>
        <h2 className={styles.name}>
          {model.name}
          <span className={styles.badge}>菜市场</span>
        </h2>
        <div className={styles.about}>
          {cover && (
            <button
              type="button"
              className={styles.cover}
              aria-label="查看图片"
              onClick={() => openImageViewer([cover])}
            >
              <Photo address={cover} />
            </button>
          )}
          <div>
            <p className={styles.distance}>
              距离 <Distance km={detail.distance} />
            </p>
            <p className={styles.address}>{model.address}</p>
          </div>
        </div>
      </SoftCard>
      {model.reviews && <ReviewsPanel model={model.reviews} most={3} />}
      {neighbours.length > 0 && (
        <SoftCard title="附近更多菜市场">
          {neighbours.map(place => (
            <NeighbourRow key={place.id} place={place} picture={coverOf(place.properties)}>
              <span className={styles.line}>
                <span>{place.address}</span>
                <span>
                  <Distance km={place.properties.distance} />
                </span>
              </span>
            </NeighbourRow>
          ))}
        </SoftCard>
      )}
    </>
  )
})
