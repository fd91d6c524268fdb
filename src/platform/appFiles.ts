import { Capacitor } from '@capacitor/core'
import { logWarning } from './log'

const worker = '/appFilesWorker.js'

/** Whether they lie on the phone, and take no network from what the user waits for. */
export const hasAppFiles = () => Capacitor.isNativePlatform() || Boolean(navigator.serviceWorker?.controller)

/**
 * Keeps the app's files in the browser, so that it starts without a network, too: first those that a start needs,
 * then all others. On a phone they are part of the app.
 */
export async function keepAppFiles() {
  if (Capacitor.isNativePlatform() || !('serviceWorker' in navigator)) return
  try {
    if (!import.meta.env.PROD) return await forgetAppFiles()
    const registration = await navigator.serviceWorker.register(worker, { updateViaCache: 'none' })
    const active = registration.active ?? (await nextWorker(registration))
    if (!active) return
    await keepTheRest(active)
    performance.mark('app-kept')
  } catch (error) {
    logWarning('离线文件保存失败', error)
  }
}

/** Waits until a coming worker has fetched what a start needs; missing when the network was cut before the first had. */
async function nextWorker(registration: ServiceWorkerRegistration): Promise<ServiceWorker | null> {
  const coming = registration.installing ?? registration.waiting
  if (coming) {
    await new Promise<void>(resolve => {
      coming.addEventListener('statechange', () => {
        if (coming.state === 'activated' || coming.state === 'redundant') resolve()
      })
    })
  }
  return registration.active
}

const keepTheRest = (active: ServiceWorker) =>
  new Promise(resolve => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = resolve
    active.postMessage('keep the rest', [port2])
  })

/** During development the browser must load the edited files, not those of an earlier build. */
async function forgetAppFiles() {
  for (const registration of await navigator.serviceWorker.getRegistrations()) await registration.unregister()
}
