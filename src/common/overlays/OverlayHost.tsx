import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { holdBackKey } from '../../platform/backKey'
import styles from './OverlayHost.module.css'
import { overlays } from './toast'

/** Draws what lies over any page: toast, busy overlay, and the notice at the top. */
export const OverlayHost = observer(() => (
  <>
    {overlays.notification && (
      <div className={styles.notification} style={{ background: overlays.notification.colour }} role="status">
        {overlays.notification.icon}
        <div>
          <strong>{overlays.notification.title}</strong>
          <p>{overlays.notification.body}</p>
        </div>
        <button type="button" aria-label="收起通知" onClick={() => overlays.notify()} />
      </div>
    )}
    {overlays.shownBusy && <BusyOverlay message={overlays.shownBusy.message} />}
    {overlays.toast && <Toast key={overlays.toast.key} text={overlays.toast.text} />}
  </>
))

const toastTime = 2000

/** Its time begins when it is seen: the work that it tells of may still hold up the screen. */
function Toast({ text }: { text: string }) {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => overlays.hideToast(), toastTime)
    })
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [])
  return (
    <div className={styles.toast} role="status">
      {text}
    </div>
  )
}

/** Nothing below takes a tap, and the back key is swallowed, until the work is done. */
function BusyOverlay({ message }: { message?: string }) {
  useEffect(() => holdBackKey(() => {}), [])
  return (
    <div className={styles.mask}>
      <div className={styles.busy} role="status">
        <span className={styles.spinner} />
        {message}
      </div>
    </div>
  )
}
