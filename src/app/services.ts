import { when } from 'mobx'
import { pause } from '../common/pause'
import type { KindAtOnce } from '../media/uploads/waitingPhotos'
import { type UnsavedMarker, unsavedMarkers } from '../objects/markers/unsavedMarker'
import { type UnsavedDrawing, unsavedDrawings } from '../objects/measure/unsavedDrawing'
import { logError } from '../platform/log'
import { inOneWindow } from '../platform/oneWindow'
import { startupDone } from '../platform/startupDone'
import { isPrivacyAgreed } from '../store/agreement'
import type { RecordList } from '../store/RecordList'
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
  catch: later(() => import('../catches/publish/uploadDraftPhotos').then(file => file.uploadDraftPhotos)),
}

/** Work that goes on whatever page is open and whoever is signed in. Pages only show its state. */
const services: Record<string, Service> = {
  ...photoServices,
  个人信息提交: later(() => import('../account/profileDraft').then(file => file.sendSavedProfile)),
  快速记录上传: later(() => import('../catches/quick/sendQuickCatches').then(file => file.sendQuickCatches)),
  渔获发布: later(() => import('../catches/publish/publishDrafts').then(file => file.publishDrafts)),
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
  async 轨迹记录(signal) {
    const { recording } = await import('../tracks/recording/recording')
    await recording.restoreTracks(signal)
  },
  async 消息接收(signal) {
    await when(() => session.signedIn && isPrivacyAgreed(), { signal })
    const { receivePushMessages } = await import('../community/pushMessages')
    await receivePushMessages(signal)
  },
}

/** In one window at a time; another takes over when that one is closed. */
export async function startServices(signal = new AbortController().signal) {
  // What the user was filling in when the system ended the app.
  const left = Promise.all([itemsOf(unsavedMarkers), itemsOf(unsavedDrawings)])
  await startupDone
  const start = () => {
    left.then(offerUnsaved).catch(error => logError('未保存的内容无法恢复', error))
    return Promise.all(Object.entries(services).map(([name, run]) => keepRunning(name, run, signal)))
  }
  inOneWindow('ostrelle services', signal, start).catch(
    error => signal.aborted || logError('后台服务无法启动', error),
  )
}

/** None when the phone can't read them, which the list itself notes. */
async function itemsOf<T extends object>(list: RecordList<T>): Promise<readonly T[]> {
  await list.load().catch(() => undefined)
  return list.items
}

async function offerUnsaved([markers, drawings]: [readonly UnsavedMarker[], readonly UnsavedDrawing[]]) {
  for (const marker of markers) {
    const { offerUnsavedMarker } = await import('../objects/markers/offerUnsavedMarker')
    await offerUnsavedMarker(marker)
  }
  for (const drawing of drawings) {
    const { offerUnsavedDrawing } = await import('../objects/measure/offerUnsavedDrawing')
    await offerUnsavedDrawing(drawing)
  }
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
