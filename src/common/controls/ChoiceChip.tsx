import type { ReactNode } from 'react'
import { tick } from '../../platform/haptics'
import styles from './ChoiceChip.module.css'

interface ChoiceChipProps {
  chosen: boolean
  onChoose: () => void
  /** Several can be chosen, and a second tap takes a choice back. */
  toggles?: boolean
  children: ReactNode
}

/** One of several filters or orders in a row; a tap on the chosen one changes nothing. */
export function ChoiceChip({ chosen, onChoose, toggles, children }: ChoiceChipProps) {
  const choose = () => {
    if (chosen && !toggles) return
    tick()
    onChoose()
  }
  return (
    <button type="button" className={styles.chip} aria-pressed={chosen} onClick={choose}>
      {children}
    </button>
  )
}

/** The row scrolls sideways when it is too long. */
export const ChoiceChips = ({ children }: { children: ReactNode }) => (
  <div className={styles.row}>{children}</div>
)
