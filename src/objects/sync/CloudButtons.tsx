import { CloudDownload, CloudUpload } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import styles from './CloudButtons.module.css'
import { cloudSync } from './cloudSync'

export const CloudButtons = observer(() => (
  <>
    <HeaderAction label="拉取云端" onClick={cloudSync.pullFromCloud} disabled={cloudSync.busy}>
      <CloudDownload />
    </HeaderAction>
    <HeaderAction label="同步云端" onClick={cloudSync.backupToCloud} disabled={cloudSync.busy}>
      <CloudUpload />
    </HeaderAction>
  </>
))

/** How far the exchange is, whichever page began it. */
export const CloudProgress = observer(() => (
  <div className={styles.progress}>
    <span role="status">{cloudSync.step}</span>
    <button type="button" className={styles.stop} onClick={cloudSync.stop}>
      停止
    </button>
  </div>
))
