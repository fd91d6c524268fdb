import { ThumbsUp } from 'lucide-react'
import type { ReactNode } from 'react'
import styles from './ThumbButton.module.css'

interface Props {
  /** Whether the user has put his thumb up. */
  pressed: boolean
  onClick: () => void
  /** How many have. */
  children: ReactNode
  /** What it is for, where its text does not say so. */
  label?: string
  className?: string
}

export const ThumbButton = ({ pressed, onClick, children, label, className = '' }: Props) => (
  <button
    type="button"
    className={`${styles.thumb} ${className}`}
    aria-label={label}
    aria-pressed={pressed}
    onClick={onClick}
  >
    <ThumbsUp />
    {children}
  </button>
)
