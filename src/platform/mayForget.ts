import { Capacitor } from '@capacitor/core'

/** Whether the browser may delete what the app keeps in it. Apps on the home screen are exempt. */
export async function mayForget(): Promise<boolean> {
  if (Capacitor.isNativePlatform() || matchMedia('(display-mode: standalone)').matches) return false
  return !(await navigator.storage?.persisted?.().catch(() => false))
}
