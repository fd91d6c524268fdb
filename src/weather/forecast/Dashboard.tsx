import { LayoutDashboard } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import type { Units } from '../../common/units'
import styles from './Dashboard.module.css'
import { DashboardTile } from './DashboardTile'
import { dashboardCards } from './dashboardCards'
import type { WeatherSnapshot } from './weatherSnapshot'

export function Dashboard({ weather, units }: { weather: WeatherSnapshot; units: Units }) {
  return (
    <SoftCard icon={LayoutDashboard} title="天气看板">
      <p className={styles.hint}>温度、降水、云量等关键信息，滑动即可查看</p>
      <div className={styles.strip}>
        {dashboardCards(weather, units).map(each => (
          <DashboardTile key={each.heading} card={each} />
        ))}
      </div>
    </SoftCard>
  )
}
