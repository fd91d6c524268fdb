import type { CSSProperties } from 'react'
import styles from './ShareBar.module.css'

/** How much of the whole is reached. @param share 0 to 1 */
export function ShareBar({ share, colour = 'var(--accent)' }: { share: number; colour?: string }) {
  const look = { '--reached': `${share * 100}%`, '--colour': colour } as CSSProperties
  return <div className={styles.bar} style={look} />
}
