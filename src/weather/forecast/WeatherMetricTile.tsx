/*
 * Shows one weather figure as a tile: a coloured icon, the amount with its unit, and a label. The
 * amount comes already converted, and is spread as it is.
 */
import type { LucideIcon } from 'lucide-react'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import type { Amount } from '../../common/units'
import styles from './WeatherMetricTile.module.css'

interface Props {
  icon: LucideIcon
  colour: string
  label: string
  amount: Amount
}

export function WeatherMetricTile({ icon: Icon, colour, label, amount }: Props) {
  return (
    <div className={styles.tile}>
      <Icon color={colour} />
      <ValueWithUnit {...amount} className={styles.value} />
      <span className={styles.label}>{label}</span>
    </div>
  )
}
