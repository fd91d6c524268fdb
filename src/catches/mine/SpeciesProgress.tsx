/*
 * Shows how far the collection book is filled: pictures of some caught species, a few that are
 * still missing, the counts and a bar. It splits the one list by its unlock flag, so caught and
 * missing always add up to the whole. With nothing caught yet, a plus button begins a catch
 * instead.
 */
import { HeadingLink, SoftCard } from '../../common/controls/cards'
import type { CollectedSpecies } from '../../fish/collection/collectionBook'
import { FishPicture } from '../../fish/FishPicture'
import { recordCatch } from '../recordCatch'
import styles from './SpeciesProgress.module.css'

interface Props {
  /** All that there are to catch. */
  species: readonly CollectedSpecies[]
  /**
   * Called by the heading link and by the bare button in the card. That button is hidden from
   * screen readers and the tab order, since the link already does the same for them.
   */
  onOpen: () => void
}

/** So many of the caught ones have room. */
const most = 5

/** How much of the collection book is filled. */
export function SpeciesProgress({ species, onOpen }: Props) {
  // With 8 caught, five pictures and "+3" are shown, then up to two missing ones.
  const caught = species.filter(({ unlock }) => unlock)
  const missing = species.filter(({ unlock }) => !unlock)
  // An empty book gives 0, where the division would give NaN. 7 of 30 make 23, which is both the
  // text and the width of the bar.
  const percent = species.length > 0 ? Math.round((caught.length / species.length) * 100) : 0
  return (
    <SoftCard title="鱼种解锁进度" trailing={<HeadingLink onClick={onOpen}>进入荣誉图鉴</HeadingLink>}>
      <button type="button" className={styles.open} tabIndex={-1} aria-hidden onClick={onOpen} />
      <div className={styles.species}>
        {caught.slice(0, most).map(({ fish }) => (
          <FishPicture key={fish.id} image={fish.fishImage} className={styles.caught} />
        ))}
        {caught.length > most && <span className={styles.more}>+{caught.length - most}</span>}
        {missing.slice(0, 2).map(({ fish }) => (
          <FishPicture key={fish.id} image={fish.fishImage} className={styles.missing} />
        ))}
        {caught.length === 0 && (
          <button type="button" className={styles.more} aria-label="记录渔获" onClick={() => recordCatch()}>
            +
          </button>
        )}
      </div>
      <p className={styles.line}>
        已收录 {caught.length} 类目标鱼，还有 {missing.length} 种未知水怪待解锁
        <b>{percent}%</b>
      </p>
      <div className={styles.bar}>
        <i style={{ width: `${percent}%` }} />
      </div>
    </SoftCard>
  )
}
