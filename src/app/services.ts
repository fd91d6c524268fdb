import { when } from 'mobx'
import { pause } from '../common/pause'
import type { KindAtOnce } from '../media/uploads/waitingPhotos'
import { logError } from '../platform/log'
import { inOneWindow } from '../platform/oneWindow'
import { startupDone } from '../platform/startupDone'
import { isPrivacyAgreed } from '../store/agreement'
import { handOvers } from '../store/recordOwner'
import { recordState } from '../store/recordState'
import { session } from '../store/session'

/** Works until its signal ends it. */
type Service = (signal: AbortSignal) => Promise<unknown>

/** A service whose code is loaded only after the first screen. */
const later =
  (load: () => Promise<Service>): Service =>
  async signal =>
    (await load())(signal)

/** Services that send photos as soon as there is a network. */
const photoServices: Record<KindAtOnce, Service> = {
  avatar: later(async () => {
    const { uploadPhotos } = await import('../media/uploads/uploadPhotos')
    return signal => uploadPhotos('avatar', signal)
  }),
  catch: later(() => import('../catches/drafts/uploadDraftPhotos').then(file => file.uploadDraftPhotos)),
}

/** Work that goes on whatever page is open and whoever is signed in. Pages only show its state. */
const services: Record<string, Service> = {
  ...photoServices,
  个人信息提交: later(() => import('../account/profile/savedProfile').then(file => file.sendSavedProfile)),
  渔获发布: later(() => import('../catches/drafts/sendDrafts').then(file => file.sendDrafts)),
  async 未登录时的记录(signal) {
    await when(() => handOvers().length > 0, { signal })
    const { moveGuestRecords } = await import('../objects/moveGuestRecords')
    await moveGuestRecords()
  },
  async 丢失的记录(signal) {
    await when(() => recordState.get() === 'lost', { signal })
    const { offerLostRecords } = await import('../objects/sync/offerLostRecords')
    await offerLostRecords()
  },
  以前账号的记录: later(() => import('../account/orphans/offerOrphans').then(file => file.offerOrphans)),
  async 消息接收(signal) {
    await when(() => session.signedIn && isPrivacyAgreed(), { signal })
    const { receivePushMessages } = await import('../community/pushMessages')
    await receivePushMessages(signal)
  },
}

/** Runs in every window: the one in front takes over what another one records. */
const recordTracks = later(async () => {
  const { recording } = await import('../tracks/recording/recording')
  return signal => recording.restoreTracks(signal)
})

const notRestored = (error: unknown) => logError('未保存的内容无法恢复', error)

/** In one window at a time, but for the recording; another takes over when that one is closed. */
export async function startServices(signal = new AbortController().signal) {
  // Before the user can begin with something new.
  const unsaved = import('../objects/unsaved/unsaved').then(file => file.findUnsaved()).catch(notRestored)
  await startupDone
  void keepRunning('轨迹记录', recordTracks, signal)
  import('../home/search/pastSearches').then(file => file.pastSearches.takeOver()).catch(notRestored)
  const start = () => {
    unsaved.then(offer => offer?.()).catch(notRestored)
    return Promise.all(Object.entries(services).map(([name, run]) => keepRunning(name, run, signal)))
  }
  inOneWindow('ostrelle services', signal, start).catch(
    error => signal.aborted || logError('后台服务无法启动', error),
  )
}

const pauseAfterFault = 60_000

async function keepRunning(name: string, run: Service, signal: AbortSignal) {
  while (!signal.aborted) {
    try {
      await run(signal)
    } catch (error) {
      if (signal.aborted) return
      logError(`${name}中断`, error)
      await pause(pauseAfterFault)
    }
  }
}
