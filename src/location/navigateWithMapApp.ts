/*
 * Checks the position, offers the map apps in an action sheet and opens the chosen one. In the
 * native app its addresses are tried in turn until one opens; in a browser its single web address
 * is opened, whose result is not looked at.
 */
import { Capacitor } from '@capacitor/core'
import { type Gcj02, isValidPosition } from '../base/coordinates'
import { showActionSheet } from '../common/popups/dialogs'
import { showToast } from '../common/popups/toast'
import { isIPhone } from '../platform/browserKind'
import { launchExternalUrl } from '../platform/outsideApps'
import { appleMaps, type MapApp, mapApps } from './mapApps'

/** Lets the user choose a map app, which then shows the way. */
export async function navigateWithMapApp(name: string, position: Gcj02 | undefined): Promise<void> {
  // Checked before the sheet appears, so that nobody chooses an app for a place that can't be
  // shown.
  if (!position || !isValidPosition(position)) return showToast('位置信息不可用，无法导航')
  const openRoute = async (app: MapApp) => {
    const destination = { ...position, name }
    if (Capacitor.isNativePlatform()) await openFirst(app.addresses(destination))
    else await launchExternalUrl(app.webAddress(destination))
  }
  const offered = isIPhone ? [...mapApps, appleMaps] : mapApps
  await showActionSheet(
    offered.map(app => ({ label: app.name, onPressed: () => void openRoute(app) })),
    { title: '选择地图应用' },
  )
}

async function openFirst(addresses: string[]) {
  for (const address of addresses) {
    // The order of the list is the order of preference: a later address is tried only when the one
    // before gave false, and the toast comes when none is left.
    if (await launchExternalUrl(address)) return
  }
  showToast('检查app是否安装')
}
