import type { ReactNode } from 'react'
import { gapBefore } from '../units'
import styles from './ValueWithUnit.module.css'

interface Props {
  /** A word before the figure, such as "预估". */
  mark?: string
  value: ReactNode
  unit?: string
  className?: string
}

/** A figure of a card, tile or table. Within a sentence, figures are plain text. */
export const ValueWithUnit = ({ mark, value, unit, className = '' }: Props) => (
  <span className={`${styles.value} ${className}`}>
    {mark && <small className={styles.unit}>{mark} </small>}
    {value}
    {unit && (
      <small className={styles.unit}>
        {gapBefore(unit)}
        {unit}
      </small>
    )}
  </span>
)

/** An entry of a `dl`, whose styles place the figure below its name or beside it. */
export const NamedValue = ({ label, ...figure }: Props & { label: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>
      <ValueWithUnit {...figure} />
    </dd>
  </div>
)
