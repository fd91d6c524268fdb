import { AppWindow } from 'lucide-react'
import { useEffect } from 'react'
import styles from '../common/loading/loadStateViews.module.css'
import { onAppState } from '../platform/appState'
import { comeBack } from '../platform/oneWindow'

/** In place of the app while another window beside this one has it. */
export function OtherWindowView() {
  useEffect(() => onAppState(inFront => inFront && comeBack()), [])
  return (
    <div className={styles.view} role="alert">
      <AppWindow className={styles.picture} strokeWidth={1.2} />
      <span className={styles.muted}>Ostrelle已在另一个窗口打开</span>
      <button type="button" className={styles.retry} onClick={comeBack}>
        在这里继续
      </button>
    </div>
  )
}
