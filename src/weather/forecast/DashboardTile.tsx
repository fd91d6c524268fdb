import { DaylightArc } from '../../common/drawings/DaylightArc'
import styles from './DashboardTile.module.css'
import type { DashboardCard } from './dashboardCards'

export function DashboardTile({ card }: { card: DashboardCard }) {
  const { icon: Icon, accent, position } = card
  return (
    <article className={styles.tile}>
      <h3 className={styles.heading}>
        <Icon />
        {card.heading}
      </h3>
      <p className={styles.value}>{card.value}</p>
      {card.description && <p className={styles.description}>{card.description}</p>}
      <div className={styles.indicator}>
        {card.isDaylight ? (
          <DaylightArc progress={position ?? 0.5} colour={accent} />
        ) : (
          <div className={styles.bar}>
            {position !== undefined && (
              <div
                className={styles.fill}
                style={{ width: `${position * 100}%`, background: accent, boxShadow: `0 0 4px ${accent}59` }}
              />
            )}
          </div>
        )}
        <div className={styles.ends}>
          <span>{card.lowLabel}</span>
          <span>{card.highLabel}</span>
        </div>
      </div>
    </article>
  )
}
