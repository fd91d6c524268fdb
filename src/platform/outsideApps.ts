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

/**
 * As a link that the user has tapped: Safari opens nothing else. Whether there is an app for it, no browser tells. Web pages
 * get a tab of their own, so that the app goes on.
 */
function launchFromBrowser(address: string): true {
  const link = Object.assign(document.createElement('a'), { href: address })
  if (/^https?:/i.test(address)) Object.assign(link, { target: '_blank', rel: 'noopener' })
  link.click()
  return true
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
