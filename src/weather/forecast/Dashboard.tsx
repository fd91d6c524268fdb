import { LayoutDashboard } from 'lucide-react'
import type { WeatherUnits } from '../units'
import styles from './Dashboard.module.css'
import { DashboardTile } from './DashboardTile'
import { dashboardCards } from './dashboardCards'
import card from './weatherCard.module.css'
import type { WeatherSnapshot } from './weatherSnapshot'

export function Dashboard({ weather, units }: { weather: WeatherSnapshot; units: WeatherUnits }) {
  return (
    <section className={`${card.card} ${styles.board}`}>
      <header className={styles.head}>
        <span className={styles.badge}>
          <LayoutDashboard />
        </span>
        <div className={styles.titles}>
          <h2>天气看板</h2>
          <p>温度、降水、云量等关键信息，滑动即可查看</p>
        </div>
      </header>
      <div className={styles.strip}>
        {dashboardCards(weather, units).map(each => (
          <DashboardTile key={each.heading} card={each} />
        ))}
      </div>
    </section>
  )
}
