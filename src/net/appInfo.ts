import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { Device, type DeviceInfo } from '@capacitor/device'
import { useEffect, useState } from 'react'
import { version as packageVersion } from '../../package.json'
import type { LooseRecord } from '../base/readers'
import { logError } from '../platform/log'
import { preferences } from '../store/preferences'

/** Until the phone has told its own, and when it does not. */
const unknown = { version: '1.0.01', build: '1001' }

let versionRead: Promise<typeof unknown> | undefined
let deviceRead: Promise<DeviceInfo | undefined> | undefined

/** Version and build of the installed app; a browser runs the one that was built. */
export function appVersion() {
  versionRead ??= readVersion()
  return versionRead
}

async function readVersion() {
  if (!Capacitor.isNativePlatform()) return { ...unknown, version: packageVersion }
  try {
    const { version, build } = await App.getInfo()
    return { version: version.trim() || unknown.version, build: build.trim() || unknown.build }
  } catch (error) {
    logError('读取应用版本失败', error)
    return unknown
  }
}

export function useAppVersion() {
  const [installed, setInstalled] = useState(unknown)
  useEffect(() => void appVersion().then(setInstalled), [])
  return installed
}

/** Missing when the phone does not tell. */
function deviceInfo(): Promise<DeviceInfo | undefined> {
  deviceRead ??= Device.getInfo().catch(error => {
    logError('读取设备信息失败', error)
    return undefined
  })
  return deviceRead
}

/** Where the app was obtained; without a chosen channel, the maker of the phone. */
export async function appChannel(): Promise<string> {
  const chosen = preferences.appChannel.get()
  if (chosen) return chosen
  const device = await deviceInfo()
  return device ? device.manufacturer || 'official' : 'unknown'
}

/** What the support staff needs to know of app and phone, under the server's names. */
export async function appAndPhone(): Promise<LooseRecord> {
  const device = await deviceInfo()
  if (!device) return { platform: 'android', osVersion: navigator.userAgent }
  const { version, build } = await appVersion()
  const app = Capacitor.isNativePlatform() ? await App.getInfo().catch(() => undefined) : undefined
  return {
    appName: app?.name ?? 'Ostrelle',
    packageName: app?.id ?? 'cn.ostrelle.app',
    version,
    buildNumber: build,
    platform: 'android',
    brand: device.manufacturer,
    model: device.model,
    // Its own name often is that of its owner.
    device: device.model,
    osVersion: device.osVersion,
    sdkInt: device.androidSDKVersion,
  }
}
