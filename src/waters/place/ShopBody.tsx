import { MapPin, Navigation } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { dash } from '../../common/format'
import { PhotoCarousel } from '../PhotoCarousel'
import { ReviewsPanel } from '../reviews/ReviewsPanel'
import { StarRating } from '../StarRating'
import { NearbyShops } from './NearbyShops'
import type { PlaceDetailModel } from './PlaceDetailModel'
import type { PlaceDetail } from './placeDetail'
import styles from './ShopBody.module.css'

/** A tackle shop: pictures, rating, the way there, what users say, and other shops. */
export const ShopBody = observer(({ model, detail }: { model: PlaceDetailModel; detail: PlaceDetail }) => {
  const photos = detail.addressInfo?.picList ?? []
  const { rating, reviewNum } = detail
  return (
    <>
      {photos.length > 0 && <PhotoCarousel photos={photos} />}
      <SoftCard>
        <h2 className={styles.name}>{model.name}</h2>
        <p className={styles.rating}>
          <strong>{rating?.toFixed(1) ?? dash}</strong>
          {rating !== undefined && <StarRating rating={Math.floor(rating)} />}
          <span>{rating === undefined ? '暂无评价' : `(${reviewNum ?? dash}条评价)`}</span>
        </p>
        <button type="button" className={styles.way} onClick={() => model.navigate()}>
          <span className={styles.where}>
            <span className={styles.distance}>
              <MapPin />
              距离 <Distance km={detail.distance} />
            </span>
            <span className={styles.address}>{model.address ?? '暂无地址'}</span>
          </span>
          <span className={styles.go}>
            <Navigation />
          </span>
        </button>
      </SoftCard>
      {model.reviews && <ReviewsPanel model={model.reviews} most={3} />}
      <NearbyShops place={model.place} position={model.position} />
    </>
  )
})
