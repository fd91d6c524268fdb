/*
 * Lists the anglers who were lately active at a water, a card for each in the order given, with a
 * button to follow them. An empty list is replaced by an invitation to publish the first catch,
 * the only use made here of `place`.
 */
import { FirstCatchButton } from '../../catches/FirstCatchButton'
import { Avatar } from '../../common/controls/Avatar'
import { SoftCard } from '../../common/controls/cards'
import { dash, levelText } from '../../common/format'
import { FollowButton } from '../../community/FollowButton'
import type { ActiveAngler } from '../activeAngler'
import type { MapPlace } from '../place'
import styles from './ActiveAnglers.module.css'
import { NothingYet } from './NothingYet'

interface Props {
  anglers: readonly ActiveAngler[]
  place: MapPlace
}

/** Who fished the water lately. */
export const ActiveAnglers = ({ anglers, place }: Props) => (
  <SoftCard title="本水域活跃钓友">
    {anglers.length > 0 ? (
      <ul className={styles.anglers}>
        {anglers.map(angler => (
          <AnglerCard key={angler.id} angler={angler} />
        ))}
      </ul>
    ) : (
      <NothingYet title="暂无活跃钓友" hint="成为第一个在此水域活跃的钓友吧！">
        <FirstCatchButton label="发布渔获" place={place} />
      </NothingYet>
    )}
  </SoftCard>
)

/**
 * A missing level counts as 0, and neither gets a badge. A missing number of catches shows a dash,
 * while a known 0 stays 0. Without a nickname, the heading says anonymous and the avatar gets no
 * letter to fall back on.
 */
const AnglerCard = ({ angler }: { angler: ActiveAngler }) => {
  const { nickName, avatarUrl, level = 0, catchNum } = angler
  return (
    <li className={styles.angler}>
      <Avatar url={avatarUrl} fallback={nickName?.slice(0, 1)} />
      {level > 0 && <small className={styles.level}>{levelText(level)}</small>}
      <h3>{nickName ?? '匿名钓友'}</h3>
      <p>{catchNum ?? dash}次渔获</p>
      <FollowButton angler={angler} />
    </li>
  )
}
