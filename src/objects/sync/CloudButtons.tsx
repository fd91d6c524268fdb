import { CloudDownload, CloudUpload } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { session } from '../../store/session'
import { noteOf, syncNotes } from '../../sync/syncNotes'
import { countUnsent } from '../countUnsent'
import styles from './CloudButtons.module.css'
import { cloudSync, lastSyncedAt } from './cloudSync'
import { ownLists } from './syncHandlers'

export const CloudButtons = observer(() => (
  <>
    <HeaderAction
      label="拉取云端"
      icon={<CloudDownload />}
      onClick={cloudSync.pullFromCloud}
      disabled={cloudSync.busy}
    />
    <HeaderAction
      label="同步云端"
      icon={<CloudUpload />}
      onClick={cloudSync.backupToCloud}
      disabled={cloudSync.busy}
    />
  </>
))

/** True on a new phone, for example; the user's things may all be in the cloud. */
const nothingHere = () => ownLists.every(({ loaded, live }) => loaded && live.length === 0)

/** For a user with a new phone, who may miss what he had on the old one. Gone after the first exchange. */
export const CloudHint = observer(
  () =>
    session.signedIn &&
    !cloudSync.busy &&
    nothingHere() &&
    syncNotes.loaded &&
    noteOf(lastSyncedAt) === undefined && (
      <p className={styles.hint}>
        换过手机？以前的标记、测量和轨迹可以
        <button type="button" className={styles.fetch} onClick={cloudSync.pullFromCloud}>
          从云端取回
        </button>
      </p>
    ),
)

/** For what is only on this phone. */
export const UnsentHint = observer(() => {
  const count = countUnsent()
  if (cloudSync.busy)
    return (
      <div className={styles.apart}>
        <CloudProgress />
      </div>
    )
  return (
    session.signedIn &&
    count > 0 && (
      <p className={styles.hint}>
        {count}项还只在这部手机上，可以
        <button type="button" className={styles.fetch} onClick={cloudSync.backupToCloud}>
          同步云端
        </button>
      </p>
    )
  )
})

/** How far the exchange is, whichever page began it. */
export const CloudProgress = observer(() => (
  <div className={styles.progress}>
    <span role="status">{cloudSync.step}</span>
    <button type="button" className={styles.stop} onClick={cloudSync.stop}>
      停止
    </button>
  </div>
))
