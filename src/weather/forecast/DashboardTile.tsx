/*
 * Draws a single dashboard card as a tile: heading, amount, an optional description, and a
 * daylight arc or a share bar with a label at either end.
 */
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { DaylightArc } from '../../common/drawings/DaylightArc'
import { ShareBar } from '../../common/drawings/ShareBar'
import styles from './DashboardTile.module.css'
import type { DashboardCard } from './dashboardCards'

export function DashboardTile({ card }: { card: DashboardCard }) {
  // A card without a position still gets its drawing: the arc at half its way, since 0 would mean
  // its very beginning, or the bar with nothing filled.
  const { icon: Icon, accent, position } = card
  return (
    <article className={styles.tile}>
      <h3 className={styles.heading}>
        <Icon />
        {card.heading}
      </h3>
      <ValueWithUnit {...card.amount} className={styles.value} />
      {card.description && <p className={styles.description}>{card.description}</p>}
      <div className={styles.indicator}>
        {card.isDaylight ? (
          <DaylightArc progress={position ?? 0.5} colour={accent} />
        ) : (
          <ShareBar share={position ?? 0} colour={accent} />
        )}
        <div className={styles.ends}>
          <span>{card.lowLabel}</span>
          <span>{card.highLabel}</span>
        </div>
      </div>
    </article>
  )
}
