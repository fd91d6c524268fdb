import type { LucideIcon } from 'lucide-react'
import styles from './WeatherMetricTile.module.css'

interface Props {
  icon: LucideIcon
  colour: string
  label: string
  value: string
}

export function WeatherMetricTile({ icon: Icon, colour, label, value }: Props) {
  return (
    <div className={styles.tile}>
      <Icon color={colour} />
      <span className={styles.value}>{value}</span>
      <span className={styles.label}>{label}</span>
    </div>
  )
}
