/*
 * Shows a strip of tiles, one for each card that dashboardCards makes of the snapshot and the
 * chosen units. The tiles calculate nothing: heading, amount, description and the labels at both
 * ends come finished with the card.
 */
import { LayoutDashboard } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { DaylightArc } from '../../common/drawings/DaylightArc'
import { ShareBar } from '../../common/drawings/ShareBar'
import type { Units } from '../../common/units'
import styles from './Dashboard.module.css'
import { type DashboardCard, dashboardCards } from './dashboardCards'
import type { WeatherSnapshot } from './weatherSnapshot'

export function Dashboard({ weather, units }: { weather: WeatherSnapshot; units: Units }) {
  // The heading serves as the React key, so no two cards may have the same one.
  return (
    <SoftCard icon={LayoutDashboard} title="天气看板">
      <p className={styles.hint}>温度、降水、云量等关键信息，滑动即可查看</p>
      <div className={styles.strip}>
        {dashboardCards(weather, units).map(each => (
          <Tile key={each.heading} card={each} />
        ))}
      </div>
    </SoftCard>
  )
}

function Tile({ card }: { card: DashboardCard }) {
  // The position is a share of the drawing's length. When it is missing, the daylight arc stands
  // at its middle (0.5), while a bar stays empty (0).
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
