import { ChevronRight } from 'lucide-react'
import { FishPicture } from './FishPicture'
import styles from './FishRow.module.css'
import { isProtected } from './fishDetail'
import type { FishDictEntry } from './fishEntries'

/** A species among those that a search has found. */
export const FishRow = ({ fish, onClick }: { fish: FishDictEntry; onClick: () => void }) => (
  <button type="button" className={styles.row} onClick={onClick}>
    <FishPicture image={fish.fishImage} />
    <span className={styles.texts}>
      <strong>{fish.fishName}</strong>
      {!fish.hasPage ? (
        <small>名录里没有的鱼都选这一项</small>
      ) : (
        fish.localCommonNames.length > 0 && <small>{fish.localCommonNames.slice(0, 4).join('、')}</small>
      )}
      {isProtected(fish) && <small>保护鱼类，误捕请放流</small>}
    </span>
    <ChevronRight className={styles.forward} />
  </button>
)
