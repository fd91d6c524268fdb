import { AppLauncher } from '@capacitor/app-launcher'
import { Capacitor } from '@capacitor/core'
import type { AndroidSettings, IOSSettings } from 'capacitor-native-settings'
import { logWarning } from './log'

/** Schemes that would run or show something inside the app instead of leaving it. */
const staysInside = /^(javascript|data|blob|file|about|content|intent):/i

/** Hands an address to the app that is made for it; false when there is none. */
export async function launchExternalUrl(address: string): Promise<boolean> {
  if (!URL.canParse(address) || staysInside.test(address)) return false
  if (!Capacitor.isNativePlatform()) return launchFromBrowser(address)
  try {
    const { value: known } = await AppLauncher.canOpenUrl({ url: address })
    return known && (await AppLauncher.openUrl({ url: address })).completed
  } catch (error) {
    logWarning(`无法启动外部应用: ${schemeOf(address)}`, error)
    return false
  }
}

const schemeOf = (address: string) => address.slice(0, address.indexOf(':'))

/** How long another app may take to come to the front. */
const launchTime = 1500

/** A browser does not say whether an app was found, but it loses the focus to one. */
function launchFromBrowser(address: string): Promise<boolean> {
  if (/^https?:/i.test(address)) {
    window.open(address, '_blank', 'noopener')
    return Promise.resolve(true)
  }
  return new Promise(resolve => {
    const frame = document.createElement('iframe')
    const finish = (opened: boolean) => {
      clearTimeout(timer)
      window.removeEventListener('blur', left)
      frame.remove()
      resolve(opened)
    }
    const left = () => finish(true)
    const timer = setTimeout(() => finish(false), launchTime)
    window.addEventListener('blur', left)
    frame.hidden = true
    frame.src = address
    document.body.append(frame)
  })
}

/** The system's page with this app's permissions; a browser has none that could be opened. */
export const openAppPermissionSettings = () => openSettings('ApplicationDetails', 'App')

/** The system's page with the switch of its location. */
export const openLocationSettings = () => openSettings('Location', 'LocationServices')

/** Ends when the user has come back. */
async function openSettings(android: keyof typeof AndroidSettings, ios: keyof typeof IOSSettings) {
  if (!Capacitor.isNativePlatform()) return false
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  const { status } = await NativeSettings.open({
    optionAndroid: AndroidSettings[android],
    optionIOS: IOSSettings[ios],
  })
  return status
}
