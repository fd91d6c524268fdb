import type { ReactNode } from 'react'
import styles from './WarningNote.module.css'

/** What somebody has to know of a fish before anything else. */
export const WarningNote = ({ children }: { children: ReactNode }) => (
  <p className={styles.note} role="note">
    {children}
  </p>
)
