import { isInOtherApp, isIPhone } from '../../platform/browserKind'
import { openAppPermissionSettings } from '../../platform/outsideApps'
import { showInfo } from './dialogs'

/** Leads to where the user can allow what he has refused for good. The settings of a browser only he can open. */
export async function openPermissionSettings(thing: '相机' | '位置') {
  if (!(await openAppPermissionSettings()))
    await showInfo(
      `允许使用${thing}`,
      // There the phone itself may keep it from the browser, and on the home screen the app has no address bar.
      isIPhone || isInOtherApp
        ? `请打开手机的“设置”，找到现在用的浏览器或App，允许它使用${thing}。`
        : `请点击地址栏左侧的图标，在网站设置中允许使用${thing}。`,
    )
}
