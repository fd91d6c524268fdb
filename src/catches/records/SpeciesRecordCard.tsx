/*
 * Sums up the user's catches of one species: first catch, number, total weight and releases. Only
 * the picture can be pressed, and it opens the species in the fish dictionary.
 */
import { estimateMark } from '../../caught/catchSummary'
import { SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { formatDay } from '../../common/days'
import { dash } from '../../common/format'
import { openFishDictionaryPage } from '../../fish/pages'
import styles from './SpeciesRecordCard.module.css'
import type { SpeciesRecord } from './speciesRecord'

interface Props {
  fishId?: string
  shown: SpeciesRecord
}

/** What the user has caught of the species so far. */
export function SpeciesRecordCard({ fishId, shown }: Props) {
  // Missing values are treated differently: the first catch and the number turn into dashes, while
  // the weight and the releases drop out of the sentence, also when they are 0. The estimate mark
  // stands before the weight, so it disappears along with it.
  const { image = '', firstCatch, catchCount, totalWeight, isWeightEstimated, releaseCount = 0 } = shown
  return (
    <SoftCard className={styles.card}>
      <button
        type="button"
        className={styles.picture}
        aria-label="鱼种详情"
        onClick={() => openFishDictionaryPage(fishId)}
      >
        <Photo address={image} />
      </button>
      <span className={styles.lines}>
        <span>
          {firstCatch ? formatDay(firstCatch, 'yyyy/MM/dd HH:mm:ss') : dash}
          <br />
          首次钓获
        </span>
        <span className={styles.totals}>
          钓获<b>{catchCount ?? dash}</b>条
          {totalWeight ? (
            <>
              共计{estimateMark(isWeightEstimated)}
              <b>{totalWeight}</b>kg
            </>
          ) : null}
          {releaseCount > 0 && (
            <>
              ，放流<b>{releaseCount}</b>条
            </>
          )}
        </span>
      </span>
    </SoftCard>
  )
}
