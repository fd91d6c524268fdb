/*
 * Provides the tappable row and the card around it from which settings lists are built; the rows
 * hold no state and leave all action to their caller.
 */
import { ChevronRight, type LucideIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './SettingsRows.module.css'

/** Stacks its rows with a rule between them. */
export const SettingsCard = ({ children }: { children: ReactNode }) => (
  <div className={styles.card}>{children}</div>
)

interface SettingsRowProps {
  icon: LucideIcon
  title: string
  subtitle: string
  /**
   * Changes the look alone: any confirmation is up to onTap.
   */
  destructive?: boolean
  /** The icon stands on a tinted tile. */
  tile?: boolean
  onTap: () => void
}

/**
 * The icon is renamed because JSX takes a lowercase tag for an HTML element, not a component.
 */
export const SettingsRow = ({ icon: RowIcon, title, subtitle, ...rest }: SettingsRowProps) => (
  <button
    type="button"
    className={`${styles.row} ${rest.destructive ? styles.destructive : ''}`}
    onClick={rest.onTap}
  >
    <span className={rest.tile ? styles.tile : undefined}>
      <RowIcon className={styles.icon} />
    </span>
    <span className={styles.texts}>
      <span className={styles.title}>{title}</span>
      <span className={styles.subtitle}>{subtitle}</span>
    </span>
    <ChevronRight className={styles.forward} />
  </button>
)
