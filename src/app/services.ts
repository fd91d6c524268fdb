/*
 * Runs the app's background work from the start on, independent of the open page. `startServices`
 * first lets the start finish and the owners of records be found, then sets all services going
 * side by side. `keepRunning` repeats each of them until the signal ends it, so a service
 * describes a single round: wait for its condition, load its code, do the work. A fault in one
 * service delays that one and leaves the others alone.
 */
import { when } from 'mobx'
import { pause } from '../common/pause'
import { logError } from '../platform/log'
import { startupDone } from '../platform/startupDone'
import { isPrivacyAgreed } from '../store/agreement'
import { findOwners, handOvers } from '../store/recordOwner'
import { recordState } from '../store/recordState'
import { session } from '../store/session'

/** Works until its signal ends it. */
type Service = (signal: AbortSignal) => Promise<unknown>

/** A service for whoever is signed in. Its code is loaded only then, and after the first screen. */
const forUser =
  (load: () => Promise<Service>): Service =>
  async signal => {
    // Rejects when the signal is aborted, which `keepRunning` takes as the end and not as a fault.
    await when(() => session.signedIn, { signal })
    return (await load())(signal)
  }

/** Work that goes on whatever page is open and whoever is signed in. Pages only show its state. */
const services: Record<string, Service> = {
  // The keys are not mere labels: they name the service in the log when it breaks off.
  async 轨迹记录(signal) {
    const { recording } = await import('../tracks/recording/recording')
    await recording.restoreTracks(signal)
  },
  渔获照片上传: forUser(() =>
    import('../catches/drafts/uploadDraftPhotos').then(file => file.uploadDraftPhotos),
  ),
  渔获发布: forUser(() => import('../catches/drafts/sendDrafts').then(file => file.sendDrafts)),
  async 未送达的表单(signal) {
    const { sendLeftForms } = await import('./leftForms')
    await sendLeftForms(signal)
  },
  其他手机的渔获照片: forUser(() =>
    import('../catches/drafts/cardsElsewhere').then(file => file.followOtherCards),
  ),
  隐藏的渔获: forUser(() => import('../catches/drafts/hiddenLately').then(file => file.hideAgain)),
  async 未登录时的记录(signal) {
    await when(() => handOvers().length > 0, { signal })
    // Read before the move, as the filter further down judges the hand-overs that this round began
    // with.
    const past = handOvers()
    const { moveGuestRecords } = await import('../objects/moveGuestRecords')
    await moveGuestRecords()
    const { findUnsaved } = await import('../objects/unsaved/unsaved')
    await (await findUnsaved())()
    // Of a hand-over from A to B the owner A is left behind; one that names the same account
    // twice, or that came with signing out, is not told.
    const left = past.filter(({ owner, to, signedOut }) => !signedOut && to !== owner)
    // The waits above take time, in which the user may have signed out.
    if (left.length === 0 || !session.signedIn) return
    const { tellLeftBehind } = await import('../account/tellLeftBehind')
    for (const { owner } of left) await tellLeftBehind(owner)
  },
  async 丢失的记录(signal) {
    await when(() => recordState.get() === 'lost', { signal })
    const { offerLostRecords } = await import('../objects/sync/offerLostRecords')
    await offerLostRecords()
  },
  以前账号的记录: forUser(() => import('../account/orphans/offerOrphans').then(file => file.offerOrphans)),
  async 消息接收(signal) {
    await when(() => session.signedIn && isPrivacyAgreed(), { signal })
    const { receivePushMessages } = await import('../community/pushMessages')
    await receivePushMessages(signal)
  },
}

const notRestored = (error: unknown) => logError('未保存的内容无法恢复', error)

/**
 * Without an argument the signal is one that nobody can abort, so the services then last as long
 * as the window.
 */
export async function startServices(signal = new AbortController().signal) {
  // Before the user can begin with something new. Who has yet to agree to the terms has never begun anything.
  const unsaved = isPrivacyAgreed()
    ? import('../objects/unsaved/unsaved').then(file => file.findUnsaved()).catch(notRestored)
    : undefined
  await startupDone
  await findOwners()
  // Not awaited, so an offer that stays open does not hold up the services. `offer` can be
  // missing, as `notRestored` has then dealt with a failed search.
  unsaved?.then(offer => offer?.()).catch(notRestored)
  for (const [name, run] of Object.entries(services)) void keepRunning(name, run, signal)
}

const pauseAfterFault = 60_000

/**
 * A round that returns is followed by the next at once. A service therefore has to wait for
 * something itself, or this loop would turn without rest.
 */
async function keepRunning(name: string, run: Service, signal: AbortSignal) {
  while (!signal.aborted) {
    try {
      await run(signal)
    } catch (error) {
      if (signal.aborted) return
      logError(`${name}中断`, error)
      // Keeps a lasting fault from filling the log: at most about one entry a minute for each
      // service.
      await pause(pauseAfterFault)
    }
  }
}
