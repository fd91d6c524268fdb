/*
 * Shows a button that starts recording a catch. A `place` that was given goes along to
 * `recordCatch`; without one, `undefined` is passed.
 */
import { Camera } from 'lucide-react'
import type { NamedPlace } from '../location/resolvePlace'
import styles from './FirstCatchButton.module.css'
import { recordCatch } from './recordCatch'

interface Props {
  label: string
  place?: NamedPlace
}

/** Where there are no catches yet. */
export const FirstCatchButton = ({ label, place }: Props) => (
  <button type="button" className={styles.button} onClick={() => recordCatch(place)}>
    <Camera />
    {label}
  </button>
)
