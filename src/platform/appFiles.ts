import { Capacitor } from '@capacitor/core'
import { logWarning } from './log'

const worker = '/appFilesWorker.js'

/** Keeps the app's files in the browser, so that it starts without a network, too. On a phone they are part of it. */
export async function keepAppFiles() {
  if (Capacitor.isNativePlatform() || !('serviceWorker' in navigator)) return
  try {
    if (import.meta.env.PROD) await navigator.serviceWorker.register(worker, { updateViaCache: 'none' })
    else await forgetAppFiles()
  } catch (error) {
    logWarning('离线文件保存失败', error)
  }
}

/** Files that are being written on must not be hidden by a version that was built before. */
async function forgetAppFiles() {
  for (const registration of await navigator.serviceWorker.getRegistrations()) await registration.unregister()
}
