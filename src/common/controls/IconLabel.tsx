import type { ReactNode } from 'react'
import styles from './IconLabel.module.css'

/** What stands on a wide button: an icon before its word. */
export const IconLabel = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <span className={styles.label}>
    {icon}
    {children}
  </span>
)
