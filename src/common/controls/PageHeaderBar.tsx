/*
 * Draws the bar on top of a screen: a left side that leads back unless the caller fills it, the
 * title, and a right side for actions. `Page` extends these props and passes on those it does not
 * use itself.
 */
import { ChevronLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import { usePageLife } from '../PageLife'
import styles from './PageHeaderBar.module.css'

export interface PageHeaderProps {
  title: ReactNode
  /** In place of the back button. */
  leading?: ReactNode
  actions?: ReactNode
  /**
   * Counts only while `leading` is null or undefined: a `leading` of `false` leaves the side
   * empty, too.
   */
  showBack?: boolean
  /**
   * Replaces `life.close()`, so a handler that should also leave the page has to close it itself.
   */
  onBack?: () => void
  className?: string
}

export function PageHeaderBar({
  title,
  leading,
  actions,
  showBack = true,
  onBack,
  className = '',
}: PageHeaderProps) {
  const life = usePageLife()
  return (
    <header className={`${styles.bar} ${className}`}>
      <div className={styles.side}>
        {leading ??
          (showBack && (
            <button
              type="button"
              className={styles.back}
              aria-label="返回"
              onClick={onBack ?? (() => life.close())}
            >
              <ChevronLeft />
            </button>
          ))}
      </div>
      <h1 className={styles.title}>{title}</h1>
      <div className={`${styles.side} ${styles.actions}`}>{actions}</div>
    </header>
  )
}

interface HeaderActionProps {
  /**
   * Stays the button's accessible name when `children` replace it. For a sign without a word, pass
   * it as `children`: beside `icon` the label is still drawn.
   */
  label: string
  /** Shown instead of the label. */
  children?: ReactNode
  /** Shown above the label. */
  icon?: ReactNode
  onClick: () => void
  disabled?: boolean
}

/** A button on the right side of the header: a word, an icon, or both. */
export function HeaderAction({ label, children, icon, onClick, disabled }: HeaderActionProps) {
  return (
    <button
      type="button"
      className={`${styles.action} ${icon ? styles.both : ''}`}
      aria-label={label}
      onClick={onClick}
      disabled={disabled}
    >
      {icon}
      {children ?? label}
    </button>
  )
}
