import { CardHeading, CardRow, SoftCard } from '../common/controls/cards'
import { Photo } from '../common/controls/PhotoTile'
import { formatDay } from '../common/days'
import { dash } from '../common/format'
import { absoluteImageUrl, thumbnailUrl200 } from '../common/imageUrl'
import { pushRoute } from '../navigation/stack'
import type { RelatedCatch } from './analysisReport'
import styles from './RelatedCatches.module.css'

const openCatch = (id: string) =>
  pushRoute(`/quan/post-detail?${new URLSearchParams({ detailId: id, isCatch: 'true' })}`)

/** What the user caught on that day. */
export function RelatedCatches({ catches }: { catches: RelatedCatch[] }) {
  if (catches.length === 0) return null
  return (
    <section>
      <CardHeading title="相关钓记" />
      <CardRow>
        {catches.map(({ id, address, fishTime, fishPic }) => (
          <SoftCard key={id} className={styles.card} onClick={() => openCatch(id)}>
            <span className={styles.texts}>
              <strong>{address}</strong>
              <small>{fishTime ? formatDay(fishTime, 'yyyy年MM月dd日') : dash}</small>
            </span>
            {fishPic && (
              <span className={styles.photo}>
                <Photo address={thumbnailUrl200(absoluteImageUrl(fishPic))} />
              </span>
            )}
          </SoftCard>
        ))}
      </CardRow>
    </section>
  )
}
