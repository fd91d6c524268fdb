import { Switch } from 'antd-mobile'
import type { ReactNode } from 'react'
import styles from './SwitchRow.module.css'

interface SwitchRowProps {
  icon?: ReactNode
  title: string
  subtitle?: string
  checked: boolean
  onChange: (checked: boolean) => void
  /** Beside the switch: the arrow of a group that opens. */
  children?: ReactNode
  /** What a tap beside the switch does, unless it switches, too. */
  onClick?: () => void
}

export function SwitchRow({ icon, title, subtitle, checked, onChange, children, onClick }: SwitchRowProps) {
  return (
    <div className={styles.row}>
      <button
        type="button"
        className={styles.label}
        // With the keyboard, the user reaches the switch itself.
        tabIndex={onClick ? undefined : -1}
        onClick={onClick ?? (() => onChange(!checked))}
      >
        {icon && <span className={styles.icon}>{icon}</span>}
        <span className={styles.text}>
          <span className={styles.title}>{title}</span>
          {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
        </span>
        {children}
      </button>
      <Switch aria-label={title} checked={checked} onChange={onChange} />
    </div>
  )
}
