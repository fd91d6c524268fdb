import type { CatchSummary } from '../catches/catchSummary'
import { catchDetailPage } from '../catches/pages'
import { CardHeading, CardRow, SoftCard } from '../common/controls/cards'
import { Photo } from '../common/controls/PhotoTile'
import { formatDay } from '../common/days'
import { dash } from '../common/format'
import { thumbnailUrl200 } from '../common/imageUrl'
import { push } from '../navigation/stack'
import styles from './RelatedCatches.module.css'

interface Props {
  catches: CatchSummary[]
  /** Runs when the user has deleted one of them on its page. */
  onDeleted: () => void
}

/** What the user caught on that day. */
export function RelatedCatches({ catches, onDeleted }: Props) {
  if (catches.length === 0) return null
  const open = async (id: string) => {
    if (await push(catchDetailPage, { id })) onDeleted()
  }
  return (
    <section>
      <CardHeading title="相关钓记" />
      <CardRow>
        {catches.map(({ id, address, fishTime, photo }) => (
          <SoftCard key={id} className={styles.card} onClick={() => open(id)}>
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
