import type { CSSProperties, ReactNode } from 'react'
import styles from './ToneTag.module.css'

/** A word in the colour of what it says; grey without one. */
export const ToneTag = ({ colour, children }: { colour?: string; children: ReactNode }) => (
  <span className={styles.tag} style={{ '--tone': colour } as CSSProperties}>
    {children}
  </span>
)
