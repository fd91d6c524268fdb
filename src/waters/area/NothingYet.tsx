import type { ReactNode } from 'react'
import styles from './NothingYet.module.css'

interface Props {
  title: string
  /** What the user can do about it. */
  hint: string
  children?: ReactNode
}

/** Stands in a section without data. */
export const NothingYet = ({ title, hint, children }: Props) => (
  <div className={styles.nothing}>
    <b>{title}</b>
    <p>{hint}</p>
    {children}
  </div>
)
