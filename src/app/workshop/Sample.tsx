/*
 * Gives the samples their common frame: a heading with the states below it, and a button for what
 * must first be opened.
 */
import type { ReactNode } from 'react'
import styles from './Workshop.module.css'

/** One control, named as in the code, in its states. */
export function Sample({ name, children }: { name: string; children: ReactNode }) {
  return (
    <section className={styles.sample}>
      <h2 className={styles.name}>{name}</h2>
      <div className={styles.states}>{children}</div>
    </section>
  )
}

/**
 * `run` may return a promise, but nobody awaits it here, so it must deal with its own failures.
 */
export function Trigger({ label, run }: { label: string; run: () => unknown }) {
  return (
    <button type="button" className={styles.trigger} onClick={run}>
      {label}
    </button>
  )
}
