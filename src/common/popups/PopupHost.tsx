import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import styles from './PopupHost.module.css'
import { popups } from './toast'
import { useBackKey } from './useBackKey'

/** Draws what lies over any page: toast, busy overlay, and the notice at the top. */
export const PopupHost = observer(() => (
  <div aria-live="polite">
    {popups.notification && (
      <div className={styles.notification} style={{ background: popups.notification.colour }} role="status">
        {popups.notification.icon}
        <div>
          <strong>{popups.notification.title}</strong>
          <p>{popups.notification.body}</p>
        </div>
        <button type="button" aria-label="收起通知" onClick={() => popups.notify()} />
      </div>
    )}
    {popups.shownBusy && <BusyOverlay message={popups.busyMessage} cancel={popups.shownBusy.cancel} />}
    {/* They would lie on one another. */}
    {popups.shownToast && !popups.shownBusy && (
      <Toast key={popups.shownToast.key} text={popups.shownToast.text} />
    )}
  </div>
))

/** Milliseconds for which a message stays, so that those without their glasses have read it, too. */
const readingTime = (text: string) => Math.max(2000, text.length * 180)

/** Its time begins when it is drawn, which the work that it tells of may delay. */
function Toast({ text }: { text: string }) {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    const frame = requestAnimationFrame(() => {
      timer = setTimeout(() => popups.hideToast(), readingTime(text))
    })
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [text])
  return (
    <div className={styles.toast} role="status">
      {text}
    </div>
  )
}

/** After this time a user begins to wonder whether anything will come. */
const patience = 4000

/**
 * Nothing below takes a tap until the work is done. What can be broken off offers that after a while, and at
 * once to the back key.
 */
function BusyOverlay({ message, cancel }: { message?: string; cancel?: () => void }) {
  const [late, setLate] = useState(false)
  useBackKey(true, () => cancel?.())
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), patience)
    return () => clearTimeout(timer)
  }, [])
  return (
    <div className={styles.mask}>
      <div className={styles.busy} role="status">
        <span className={styles.spinner} />
        {message}
        {late && cancel && (
          <button type="button" className={styles.cancel} onClick={cancel}>
            取消
          </button>
        )}
      </div>
    </div>
  )
}
