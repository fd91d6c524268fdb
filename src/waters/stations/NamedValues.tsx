/*
 * Lays out labelled amounts in one definition list with its own styles; labels serve as React keys
 * and must differ within a list.
 */
import { NamedValue } from '../../common/controls/ValueWithUnit'
import type { Amount } from '../../common/units'
import styles from './NamedValues.module.css'

interface Labelled extends Amount {
  label: string
}

/** Values side by side, each below its name. */
export const NamedValues = ({ values }: { values: Labelled[] }) => (
  <dl className={styles.row}>
    {values.map(value => (
      <NamedValue key={value.label} {...value} />
    ))}
  </dl>
)
