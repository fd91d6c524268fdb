/*
 * Shows a spot's recent catches as a row of tappable tiles, or an empty-state card when there are
 * none. SpotCatches decides between the two by the length of the list, and the trailing link
 * appears with the tiles alone. The order of the list is kept as given, with the catch id as React
 * key, so ids must be unique within it. A tile opens the detail page of its own catch.
 */
import { catchDetailPage } from '../../catches/pages'
import { type CatchSummary, estimateMark } from '../../caught/catchSummary'
import { Avatar } from '../../common/controls/Avatar'
import { HeadingLink, SoftCard } from '../../common/controls/cards'
import { Photo } from '../../common/controls/PhotoTile'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { thumbnailUrl200 } from '../../common/imageUrl'
import { showToast } from '../../common/popups/toast'
import { push } from '../../navigation/stack'
import { NothingYet } from '../area/NothingYet'
import styles from './SpotCatches.module.css'

interface Props {
  catches: readonly CatchSummary[]
  closed: boolean
  /** The page lists other spots below. */
  hasNeighbours?: boolean
}

/** What was caught here last. */
export const SpotCatches = ({ catches, closed, hasNeighbours }: Props) => (
  <SoftCard
    title="渔获记录"
    trailing={
      catches.length > 0 && (
        <HeadingLink onClick={() => showToast('查看更多渔获功能开发中')}>查看更多渔获</HeadingLink>
      )
    }
  >
    {catches.length > 0 ? (
      <div className={styles.row}>
        {catches.map(each => (
          <CatchTile key={each.id} shown={each} />
        ))}
      </div>
    ) : (
      <NothingYet
        closed={closed}
        title="暂无渔获记录"
        hint={hasNeighbours ? '可以看看下面的周边钓点' : '成为第一个在这里分享渔获的钓友'}
      />
    )}
  </SoftCard>
)

/**
 * One catch as a single button. The weight badge is left out when no weight is told, and its mark
 * depends on whether the weight was estimated.
 */
const CatchTile = ({ shown }: { shown: CatchSummary }) => {
  // The default name replaces undefined but not an empty string. It also feeds the avatar's
  // fallback, which is its first character, so an unnamed angler gets 匿.
  const { id, fishName, photo, weight, nickName = '匿名钓友', avatarUrl } = shown
  return (
    <button type="button" className={styles.tile} onClick={() => push(catchDetailPage, { id })}>
      <span className={styles.photo}>
        <Photo address={thumbnailUrl200(photo ?? '')} />
        {weight && (
          <ValueWithUnit
            className={styles.weight}
            mark={estimateMark(shown.isWeightEstimated)}
            value={weight}
            unit="公斤"
          />
        )}
      </span>
      <b>{fishName ?? '未知鱼种'}</b>
      <span className={styles.angler}>
        <Avatar className={styles.avatar} url={avatarUrl} fallback={nickName.slice(0, 1)} />
        <span>{nickName}</span>
      </span>
    </button>
  )
}
