import { observer } from 'mobx-react-lite'
import { disputedDays } from '../../net/serverClock'
import { isChinasClock } from '../days'
import styles from './ChinaClockNote.module.css'

/** Names the clock of a page's hours to phones that show another one, and says so where its day may be wrong. */
export const ChinaClockNote = observer(() => {
  const days = disputedDays()
  return (
    <>
      {days > 0 && <p className={styles.note}>手机日期与服务器相差{days}天，请核对手机时间</p>}
      {!isChinasClock() && <p className={styles.note}>时间均为北京时间</p>}
    </>
  )
})
