import { showToast } from '../common/popups/toast'
import { page } from '../navigation/page'
import { push } from '../navigation/stack'
import { logError, logInfo } from '../platform/log'
import { launchExternalUrl } from '../platform/outsideApps'
import { isOwnAddress, isWebAddress } from './addresses'
import { foreignPagesOpenOutside } from './foreignPages'

const inAppWebPage = page(() => import('./InAppWebPage').then(file => file.InAppWebPage))

/**
 * Shows a web address inside the app, or in a phone's browser if it is not our own. A page without the app's bar has to
 * offer its own way back.
 */
export function openWebView(title: string, address: string, { showAppBar = true } = {}) {
  // The address stays out of the log: it may carry what only its page should know.
  logInfo(`打开WebView页面: ${title}`)
  if (!isWebAddress(address)) logError(`不是网页地址: ${title}`)
  else if (foreignPagesOpenOutside && !isOwnAddress(address)) void openOutside(address)
  else void push(inAppWebPage, { title, address, showAppBar })
}

async function openOutside(address: string) {
  if (!(await launchExternalUrl(address))) showToast('手机上没有能打开网页的应用')
}
