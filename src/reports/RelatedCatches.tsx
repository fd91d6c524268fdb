/*
 * Shows a report's catches as a row of cards, each of which opens the details of its catch. A
 * missing place or time becomes a dash, whereas a missing photo leaves its space out altogether.
 * Photos are asked for as thumbnails, not in full size.
 */
import { catchDetailPage } from '../catches/pages'
import type { CatchSummary } from '../caught/catchSummary'
import { CardHeading, CardRow, SoftCard } from '../common/controls/cards'
import { Photo } from '../common/controls/PhotoTile'
import { formatDay } from '../common/days'
import { dash } from '../common/format'
import { thumbnailUrl200 } from '../common/imageUrl'
import { push } from '../navigation/stack'
import styles from './RelatedCatches.module.css'

/** What the user caught on that day. */
export function RelatedCatches({ catches }: { catches: CatchSummary[] }) {
  // Without this, a report with no catches would show the heading above an empty row.
  if (catches.length === 0) return null
  return (
    <section>
      <CardHeading title="相关钓记" />
      <CardRow>
        {catches.map(({ id, address, fishTime, photo }) => (
          <SoftCard key={id} className={styles.card} onClick={() => push(catchDetailPage, { id })}>
            <span className={styles.texts}>
              <strong>{address ?? dash}</strong>
              <small>{fishTime ? formatDay(fishTime, 'yyyy年MM月dd日') : dash}</small>
            </span>
            {photo && (
              <span className={styles.photo}>
                <Photo address={thumbnailUrl200(photo)} />
              </span>
            )}
          </SoftCard>
        ))}
      </CardRow>
    </section>
  )
}
