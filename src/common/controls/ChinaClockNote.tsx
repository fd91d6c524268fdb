import { isChinasClock } from '../days'
import styles from './ChinaClockNote.module.css'

/** Names the clock of a page's hours to phones that show another one. */
export const ChinaClockNote = () => (isChinasClock() ? null : <p className={styles.note}>时间均为北京时间</p>)
