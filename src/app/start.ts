import { reaction } from 'mobx'
import { keepDoubleTapsFromNewThings } from '../common/popups/doubleTap'
import { goTo, pageStack } from '../navigation/stack'
import { seekNetworkBy } from '../net/networkReturn'
import { seekNetwork } from '../net/seekNetwork'
import { rememberServerTime } from '../net/serverClock'
import { reportRetentionEvent } from '../net/usageLog'
import { listenToBackKey, showPath } from '../platform/backKey'
import { inTime } from '../platform/inTime'
import { logWarning } from '../platform/log'
import { takeApp } from '../platform/oneWindow'
import { stayUpright } from '../platform/orientation'
import { reloadApp } from '../store/carriedOver'
import { readDeviceId } from '../store/deviceId'
import { noteLogins } from '../store/formerLogins'
import { giveRecordsToUser } from '../store/giveRecordsToUser'
import { openPreferences } from '../store/preferences'
import { goneAccounts } from '../store/recordOwner'
import { session } from '../store/session'
import { applyTextSize, userSettings } from '../store/userSettings'
import { keepForeignPagesOut } from '../web/foreignPages'
import { locateForWebPages } from '../web/pageKnowledge'
import { refreshAfterAbsence } from './absence'
import { rememberAskedPath } from './entrance'
import { askForNewLogins } from './logins'
import { routes } from './routes'
import { startServices } from './services'

/** Everything that has to be done before the first page. Throws when the phone's store cannot be opened. */
export async function startApp() {
  keepForeignPagesOut()
  stayUpright()
  await takeApp(reloadApp)
  await Promise.all([openPreferences(), session.restore()])
  // Stored at once: browsers write later changes only after a minute. Without its id, a killed app would not know its
  // own track again.
  await readDeviceId()
  rememberServerTime()
  userSettings.storeDefaults()
  applyTextSize(document.documentElement)
  giveRecordsToUser()
  if (goneAccounts().length > 0) await finishRemovals()
  noteLogins()
  askForNewLogins()
  locateForWebPages(async () => (await import('../location/locationService')).getCurrentLocation())
  rememberAskedPath()
  pageStack.setRoutes(routes)
  reaction(() => pageStack.path ?? '/', showPath)
  listenToBackKey()
  keepDoubleTapsFromNewThings()
  refreshAfterAbsence()
  seekNetworkBy(seekNetwork)
  void startServices()
  reportRetentionEvent('app_launch', '应用启动')
  goTo('/')
}

/** Of accounts that are gone for good. Nobody sees what they have left, so the start goes on if the phone is slow. */
const finishRemovals = () =>
  inTime(
    import('../account/removal/forgetAccount').then(file => file.forgetGoneAccounts()),
    3000,
    '未能及时清除已注销账号的记录',
  ).catch(error => logWarning('已注销账号的记录尚未清除', error))
