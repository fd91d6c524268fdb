/*
 * Lists the latest catches as cards, each of which opens its own catch, and links to the full
 * list. It trusts the order it is given and neither sorts nor filters. Gaps in a catch are filled
 * here for display: a name for an unknown fish, the time of creation for a missing time of the
 * catch, a dash when both are missing.
 */
import { type CatchSummary, estimateMark, weightText } from '../../caught/catchSummary'
import { HeadingLink, SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDay } from '../../common/days'
import { dash } from '../../common/format'
import { uncutUrl500 } from '../../common/imageUrl'
import { PlaceSign } from '../PlaceSign'
import { placeOf } from './catchHome'
import styles from './RecentCatches.module.css'

interface Props {
  catches: readonly CatchSummary[]
  onOpen: (id: string) => void
  onOpenAll: () => void
}

/**
 * The list may end with an older catch that is the heaviest. With three or more newer ones before
 * it, this cuts it off; in a shorter list it shows as well.
 */
const shown = 3

export const RecentCatches = ({ catches, onOpen, onOpenAll }: Props) => (
  <SoftCard title="近期渔获" trailing={<HeadingLink onClick={onOpenAll}>查看全部</HeadingLink>}>
    {catches.length === 0 && <p className={styles.none}>还没有渔获记录，快去钓鱼吧 🎣</p>}
    <div className={styles.catches}>
      {catches.slice(0, shown).map((each, index) => (
        <RecentCatch key={each.id} shown={each} isNewest={index === 0} onOpen={() => onOpen(each.id)} />
      ))}
    </div>
  </SoftCard>
)

interface RecentCatchProps {
  shown: CatchSummary
  /**
   * True for the first in the list, which counts on the last caught coming first.
   */
  isNewest: boolean
  onOpen: () => void
}

/**
 * The prop is called `each` in here, because `shown` is already the number of cards above.
 */
function RecentCatch({ shown: each, isNewest, onOpen }: RecentCatchProps) {
  // createTime has to be taken out before fishTime, whose default uses it. Defaults step in for
  // undefined only.
  const { photo, fishName = '未知鱼种', weight, createTime, fishTime = createTime } = each
  return (
    <button type="button" className={styles.card} aria-label={`查看渔获 ${fishName}`} onClick={onOpen}>
      {photo && (
        <span className={styles.photo}>
          <Photo address={uncutUrl500(photo)} />
        </span>
      )}
      {isNewest && <span className={styles.newest}>最新</span>}
      <span className={styles.texts}>
        <span className={styles.fish}>
          <strong>{fishName}</strong>
          {weight && (
            <ValueWithUnit
              className={styles.weight}
              mark={estimateMark(each.isWeightEstimated)}
              value={weightText(weight)}
              unit="kg"
            />
          )}
        </span>
        <span className={styles.where}>
          <span>
            {each.showLocation === false && <PlaceSign isShown={false} />}
            {placeOf(each)}
          </span>
          <time>{fishTime ? formatDay(fishTime, 'yyyy-MM-dd HH:mm') : dash}</time>
        </span>
      </span>
    </button>
  )
}
