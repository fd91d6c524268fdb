/*
 * Offers the exchange with the cloud and tells the user when one is worth starting. The buttons
 * and hints hold no sync state of their own: they watch `cloudSync`, the session and the sync
 * notes, and start or stop the one shared run. While it is busy the buttons are disabled,
 * `CloudHint` disappears and `UnsentHint` gives its place to the progress line.
 */
import { CloudDownload, CloudUpload } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { HeaderAction } from '../../common/controls/PageHeaderBar'
import { isIPhone } from '../../platform/browserKind'
import { mayForget } from '../../platform/mayForget'
import { session } from '../../store/session'
import { moreThere } from '../../sync/pullChanges'
import { noteOf, syncNotes } from '../../sync/syncNotes'
import { countUnsent, sizeOfUnsent } from '../countUnsent'
import styles from './CloudButtons.module.css'
import { cloudSync, lastSyncedAt } from './cloudSync'
import { NewAccountHint } from './NewAccountHint'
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

const hints = {
  half: ['云端的内容还没有取完，可以', '继续取回'],
  news: ['其他手机有新的修改，可以', '从云端取回'],
  new: ['换过手机？以前的标记、测量和轨迹可以', '从云端取回'],
}

/** For a user with another phone, or a new one, who may miss what he has there, until all of it has come. */
export const CloudHint = observer(() => {
  const more = noteOf(moreThere)
  // Until the notes are loaded, a missing `lastSyncedAt` proves nothing, and a phone that has
  // synced before could be greeted as a new one.
  if (!session.signedIn || cloudSync.busy || !syncNotes.loaded) return null
  // `loaded` is asked of each list as well, so that one not yet read doesn't pass for an empty
  // one.
  if (session.isNew && ownLists.every(({ loaded, live }) => loaded && live.length === 0))
    return <NewAccountHint />
  const isKnown = noteOf(lastSyncedAt) !== undefined
  if (!more && isKnown) return null
  // An unfinished fetch goes first, even on a phone that has never completed a sync. After that, a
  // phone with a noted sync reads of news, and one without is asked whether it is new.
  const [told, fetch] = more === 'yes' ? hints.half : isKnown ? hints.news : hints.new
  return (
    <p className={styles.hint}>
      {told}
      <button type="button" className={styles.fetch} onClick={cloudSync.pullFromCloud}>
        {fetch}
      </button>
    </p>
  )
})

/** For what is only on this phone. */
export const UnsentHint = observer(() => {
  const { kept, deleted } = countUnsent()
  // Each entry is a text or false, and the filter below drops the false ones. With 3 kept and 1
  // deleted, both texts are joined by "；" and closed with "。"; with 3 kept alone, "，可以" leads
  // straight into the button's words.
  const texts = [
    kept > 0 && `${kept}项还只在这部手机上${sizeOfUnsent()}`,
    deleted > 0 && `删除的${deleted}项还在云端，同步后，其他手机上的也会删除`,
  ]
  const told = texts.filter(Boolean)
  if (cloudSync.busy)
    return (
      <div className={styles.apart}>
        <CloudProgress />
      </div>
    )
  return (
    session.signedIn &&
    told.length > 0 && (
      <p className={styles.hint}>
        {told.join('；')}
        {deleted > 0 ? '。' : '，可以'}
        <button type="button" className={styles.fetch} onClick={cloudSync.backupToCloud}>
          同步云端
        </button>
        {kept > 0 && <HomeScreenHint />}
      </p>
    )
  )
})

/** The app on the home screen begins without what the browser holds. */
function HomeScreenHint() {
  const [isNeeded, setNeeded] = useState(false)
  // `void` keeps the promise from being returned, since React takes what an effect returns for its
  // cleanup function.
  useEffect(() => void mayForget().then(setNeeded), [])
  if (!isNeeded) return null
  return (
    <small className={styles.risk}>
      {isIPhone
        ? '七天不打开，苹果手机会把它们删掉。同步后请点浏览器的“分享”，选“添加到主屏幕”，以后从那里打开。'
        : '手机空间不足时，浏览器可能把它们删掉。同步后可在浏览器菜单中选“添加到主屏幕”，以后从那里打开。'}
    </small>
  )
}

/** How far the exchange is, whichever page began it. */
export const CloudProgress = observer(() => (
  <div className={styles.progress}>
    <span role="status">{cloudSync.step}</span>
    <button type="button" className={styles.stop} onClick={cloudSync.stop}>
      停止
    </button>
  </div>
))
