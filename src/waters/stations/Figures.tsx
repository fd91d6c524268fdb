/*
 * Lays out amounts in one definition list; the label is also the React key, so labels must differ
 * within a row.
 */
import { NamedValue } from '../../common/controls/ValueWithUnit'
import type { Amount } from '../../common/units'
import styles from './Figures.module.css'

interface Figure extends Amount {
  label: string
}

/** Figures side by side, each below its name. */
export const Figures = ({ figures }: { figures: Figure[] }) => (
  <dl className={styles.row}>
    {figures.map(figure => (
      <NamedValue key={figure.label} {...figure} />
    ))}
  </dl>
)
