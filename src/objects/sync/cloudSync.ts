import { observableRef, when } from 'mobx'
import { makeModel } from '../../base/model'
import { OneAtATime } from '../../common/loading/OneAtATime'
import { showToast, showToastNext } from '../../common/popups/toast'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { requireSignIn } from '../../navigation/requireSignIn'
import { reportRetentionEvent } from '../../net/usageLog'
import { deployment } from '../../platform/deployment'
import { recordOwner } from '../../store/recordOwner'
import { session } from '../../store/session'
import { pullChanges } from '../../sync/pullChanges'
import { type PushEntry, pushChanges } from '../../sync/pushChanges'
import { SyncRun } from '../../sync/SyncRun'
import { putNote, syncNotes } from '../../sync/syncNotes'
import { sizeOfUnsent } from '../countUnsent'
import { fetchMissingPoints } from '../tracks/missingPoints'
import { logAttachments } from './attachmentLog'
import { reasonOf, reasonsText } from './failureReasons'
import { forgetPhotos, uploadPendingAttachments } from './photoQueue'
import { loadSmallPictures } from './smallPictures'
import { syncHandlers } from './syncHandlers'

type Kind = 'backup' | 'pull'

const texts = {
  backup: { login: '请先登录后再备份', done: '同步成功', partly: '同步完成，部分失败', failed: '同步失败' },
  pull: { login: '请先登录后再拉取', done: '下拉成功', partly: '下拉完成，部分失败', failed: '拉取失败' },
}

/** What the two cloud buttons do. It belongs to the app: pages only start and watch it. */
class CloudSync {
  private run?: SyncRun
  private stopping?: AbortController
  private readonly oneAtATime = new OneAtATime()

  constructor() {
    makeModel<this, 'stopping' | 'run'>(this, { stopping: false, run: observableRef })
  }

  get busy(): boolean {
    return this.oneAtATime.busy
  }

  /** How far it is, in words. */
  get step(): string {
    return this.run?.step ?? ''
  }

  /** Sends what has changed here, then takes over what has changed elsewhere. */
  backupToCloud() {
    return this.start('backup', backup)
  }

  pullFromCloud() {
    return this.start('pull', pull)
  }

  /** What has been sent or stored by now stays so, and the next run goes on from there. */
  stop() {
    this.stopping?.abort()
  }

  private async start(kind: Kind, work: (run: SyncRun) => Promise<void>) {
    if (this.busy) return
    if (!session.signedIn) {
      report(kind, '结果=失败|原因=未登录')
      showToast(texts[kind].login)
      await requireSignIn({ quiet: true })
      return
    }
    await this.oneAtATime.run(() => this.exchange(kind, work))
  }

  private async exchange(kind: Kind, work: (run: SyncRun) => Promise<void>) {
    const owner = recordOwner()
    const stopping = new AbortController()
    // After the login has ended by itself, the same user may sign in again.
    const stopWatching = when(
      () => recordOwner() !== owner,
      () => {
        stopping.abort()
        void showToastNext('已退出原账号，它的同步已停止')
      },
    )
    const run = new SyncRun(stopping.signal)
    this.begin(run, stopping)
    try {
      await work(run)
      await run.write(write => putNote(write, lastSyncedAt, Date.now()))
      void loadSmallPictures()
      showToast(resultText(kind, run))
      report(kind, `结果=${run.failures.size === 0 ? '成功' : '部分失败'}`, run)
    } catch (error) {
      if (run.signal.aborted) return
      const reason = reasonOf(error)
      run.failures.set('run', reason)
      showToast(`${texts[kind].failed}: ${reason}`)
      report(kind, `结果=失败|原因=${reason}`, run)
    } finally {
      stopWatching()
      this.begin()
    }
  }

  private begin(run?: SyncRun, stopping?: AbortController) {
    this.run = run
    this.stopping = stopping
  }
}

export const cloudSync = new CloudSync()

const prepare = () =>
  Promise.all([...syncHandlers.map(({ list }) => list), syncNotes, waitingPhotos].map(each => each.load()))

async function backup(run: SyncRun) {
  run.say('正在备份')
  await prepare()
  run.say(`正在备份${sizeOfUnsent()}`)
  logAttachments('before_flush', run)
  // It takes whole records, and so would lose what another phone has written on them.
  if (!deployment.ownServer) await pullChanges(run, syncHandlers)
  await sendAll(run)
  await pullChanges(run, syncHandlers)
  // What two phones had both changed is merged by now, and the server has yet to get that.
  await sendAll(run)
  await forgetPhotos(run)
  await fetchMissingPoints(run)
  if (run.failures.size > 0) return logAttachments('after_sync_partial_failed', run)
  for (const { purge } of syncHandlers) {
    run.signal.throwIfAborted()
    await purge?.()
  }
}

async function sendAll(run: SyncRun) {
  await uploadPendingAttachments(run)
  await pushChanges(run, unsent(run))
}

async function* unsent(run: SyncRun): AsyncIterable<PushEntry> {
  for (const kind of syncHandlers) yield* kind.unsent(run)
}

async function pull(run: SyncRun) {
  run.say('正在拉取')
  await prepare()
  await pullChanges(run, syncHandlers)
  await fetchMissingPoints(run)
}

function resultText(kind: Kind, { failures }: SyncRun): string {
  const { done, partly } = texts[kind]
  return failures.size === 0 ? done : `${partly}：${reasonsText(failures.values())}`
}

/** Names the note of when the phone last heard from the cloud. */
export const lastSyncedAt = 'mapSyncLastSyncedAtV1'

function report(kind: Kind, result: string, run?: SyncRun) {
  const { uploaded = 0, downloaded = 0, conflicts = 0, failures } = run ?? {}
  const outcome = result === '结果=成功' ? 'success' : 'fail'
  reportRetentionEvent(
    `folder_sync_${kind}_${outcome}`,
    `${result}|上传=${uploaded}|下载=${downloaded}|冲突=${conflicts}|失败=${failures?.size ?? 0}`,
  )
}
