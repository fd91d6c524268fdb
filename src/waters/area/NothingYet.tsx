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

/** For whoever looks for advice at a closed water. */
export const closedWords = { title: '此水域禁钓', hint: '请到附近开放的水域垂钓' }

/** Stands in a section without data. */
export function NothingYet({ closed, children, ...words }: Props) {
  const { title, hint } = closed ? closedWords : words
  return (
    <div className={styles.nothing}>
      <b>{title}</b>
      <p>{hint}</p>
      {children}
    </div>
  )
}
