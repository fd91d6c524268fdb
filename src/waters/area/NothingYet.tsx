import type { ReactNode } from 'react'
import styles from './NothingYet.module.css'

interface Props {
  title: string
  /** What the user can do about it. */
  hint: string
  /** At a closed water nobody is asked to fish. */
  closed?: boolean
  children?: ReactNode
}

/** Stands in a section without data. */
export const NothingYet = ({ title, hint, closed, children }: Props) => (
  <div className={styles.nothing}>
    <b>{closed ? '此水域禁钓' : title}</b>
    <p>{closed ? '请到附近开放的水域垂钓' : hint}</p>
    {children}
  </div>
)
