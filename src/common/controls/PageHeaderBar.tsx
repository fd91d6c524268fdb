import { ChevronLeft } from 'lucide-react'
import type { ReactNode } from 'react'
import { usePageLife } from '../PageLife'
import styles from './PageHeaderBar.module.css'

export interface PageHeaderProps {
  title: ReactNode
  /** In place of the back button. */
  leading?: ReactNode
  actions?: ReactNode
  showBack?: boolean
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

/** A button of the header's right side: an icon, or a word. */
export function HeaderAction({
  label,
  children,
  onClick,
  disabled,
}: {
  label: string
  children?: ReactNode
  onClick: () => void
  disabled?: boolean
}) {
  return (
    <button type="button" className={styles.action} aria-label={label} onClick={onClick} disabled={disabled}>
      {children ?? label}
    </button>
  )
}
