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
  onClick?: () => void
}

export function SwitchRow({ icon, title, subtitle, checked, onChange, children, onClick }: SwitchRowProps) {
  const Label = onClick ? 'button' : 'div'
  return (
    <div className={styles.row}>
      <Label className={styles.label} onClick={onClick} {...(onClick && { type: 'button' })}>
        {icon && <span className={styles.icon}>{icon}</span>}
        <span className={styles.text}>
          <span className={styles.title}>{title}</span>
          {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
        </span>
        {children}
      </Label>
      <Switch aria-label={title} checked={checked} onChange={onChange} />
    </div>
  )
}
