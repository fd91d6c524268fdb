import { observer } from 'mobx-react-lite'
import { type ReactNode, useEffect, useState } from 'react'
import { tick } from '../../platform/haptics'
import { Hold } from './Hold'
import styles from './RecordingPanel.module.css'

/** Ends the recording after a long press. A short touch, which may be a mistake, does nothing. */
export const HoldButton = observer(
  ({ icon, onHeld }: { icon: ReactNode; onHeld: () => Promise<unknown> }) => {
    const [hold] = useState(() => new Hold(onHeld))
    useEffect(() => hold.letGo, [hold])
    const { progress, ending } = hold
    return (
      <button
        type="button"
        className={`${styles.button} ${styles.end}`}
        onPointerDown={event => {
          event.currentTarget.setPointerCapture(event.pointerId)
          tick()
          hold.press()
        }}
        onPointerUp={hold.letGo}
        onPointerCancel={hold.letGo}
        onContextMenu={event => event.preventDefault()}
      >
        <span>
          {icon}
          {(progress > 0 || ending) && (
            <svg viewBox="0 0 44 44" className={styles.ring} aria-hidden="true">
              <circle cx="22" cy="22" r="20" pathLength="1" strokeDasharray={`${progress} 1`} />
            </svg>
          )}
        </span>
        {ending ? '结束中' : progress > 0 ? '继续按住' : '长按结束'}
      </button>
    )
  },
)
