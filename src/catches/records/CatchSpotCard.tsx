/*
 * Draws one catch spot as a card that can be pressed anywhere: photo, address, last outing, number
 * of catches and region. What the server left out appears as a dash.
 */
import { SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { formatDay } from '../../common/days'
import { SlantedEnd } from '../../common/drawings/SlantedEnd'
import { dash } from '../../common/format'
import { thumbnailUrl200 } from '../../common/imageUrl'
import styles from './CatchSpotCard.module.css'
import { type CatchSpot, regionOf } from './catchSpots'

/**
 * A count of 0 is shown as 0, because only a missing one turns into a dash. The region is tested
 * with || instead, since regionOf gives an empty text, not undefined, when province, city and
 * district are all missing.
 */
export function CatchSpotCard({ spot, onOpen }: { spot: CatchSpot; onOpen: () => void }) {
  const { address, photo = '', count, lastOuting } = spot
  return (
    <SoftCard className={styles.card} onClick={onOpen}>
      <span className={styles.photo}>
        <Photo address={thumbnailUrl200(photo)} />
      </span>
      <span className={styles.lines}>
        <span className={styles.line}>
          <strong>{address ?? dash}</strong>
          <small>上次出钓 {lastOuting ? formatDay(lastOuting, 'yyyy年M月d日') : dash}</small>
        </span>
        <span className={styles.badge}>
          <span>钓获</span>
          <SlantedEnd />
          <span className={styles.count}>
            <b>{count ?? dash}</b>次
          </span>
        </span>
        <span className={styles.line}>
          <small>{regionOf(spot) || dash}</small>
          <span className={styles.records}>查看记录</span>
        </span>
      </span>
    </SoftCard>
  )
}
