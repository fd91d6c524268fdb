/*
 * Draws the top of a fishing ground's page: its photos, or a band with the name where there are
 * none, and a card with rating, distance, address and tags. The stars are a component of their
 * own, as the table of details shows them too.
 */
import { MapPin } from 'lucide-react'
import { PillTag, SoftCard } from '../../common/controls/cards'
import { Distance } from '../../common/controls/Distance'
import { dash } from '../../common/format'
import { PhotoCarousel } from '../../media/PhotoCarousel'
import { StarRating } from '../StarRating'
import type { FishingGround } from './fishingGround'
import styles from './GroundHeader.module.css'

interface Props {
  ground: FishingGround
  /**
   * May be empty: the card's title then falls back to 钓场详情, while the band that replaces the
   * photos has no such fallback.
   */
  name: string
}

/** Pictures that move on by themselves, and what matters at first sight. */
export const GroundHeader = ({ ground, name }: Props) => (
  <>
    {ground.photos.length === 0 ? (
      <p className={styles.band}>{name}</p>
    ) : (
      <PhotoCarousel
        // New photos start again with the first one.
        key={ground.photos.join()}
        photos={ground.photos}
        autoplay
        addressOf={photo => photo}
        counter={(count, index) => (
          <span className={styles.counter}>
            {index + 1}/{count}
          </span>
        )}
      />
    )}
    <SoftCard className={styles.card}>
      <h2 className={styles.name}>
        {name || '钓场详情'}
        <PillTag>钓场</PillTag>
      </h2>
      <p className={styles.rating}>
        <GroundStars ground={ground} />
        <span className={styles.distance}>
          <MapPin />
          <Distance metres={ground.distance} />
        </span>
      </p>
      {ground.address && <p>{ground.address}</p>}
      {(ground.tags.length > 0 || ground.checkInNum > 0) && (
        <div className={styles.tags}>
          {ground.tags.map(tag => (
            <PillTag key={tag}>{tag}</PillTag>
          ))}
          {ground.checkInNum > 0 && <PillTag>打卡{ground.checkInNum}次</PillTag>}
        </div>
      )}
    </SoftCard>
  </>
)

/**
 * A rating of 4.5 with 7 reviews gives 4.5, the stars and (7条评价). Only a missing rating counts as
 * none and gives the dash with 暂无评价; a rating of 0 is shown as 0.0 with stars. The number of
 * reviews depends on commentNum alone, so it can stand beside a missing rating.
 */
export const GroundStars = ({ ground: { rating, commentNum } }: { ground: FishingGround }) => (
  <span className={styles.stars}>
    <strong>{rating?.toFixed(1) ?? dash}</strong>
    {rating === undefined ? '暂无评价' : <StarRating rating={rating} size={14} />}
    {commentNum > 0 && `(${commentNum}条评价)`}
  </span>
)
